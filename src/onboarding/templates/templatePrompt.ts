/**
 * Builds the message that asks a model for a template: the request with the description placed in
 * it as given, the demand for a single JSON object, and a filled-in example of its shape. The keys
 * must stay in step with the `Answer` schema in `generateTemplate.ts`; without a title, categories
 * or sample items the answer is rejected. The icons offered are keys of the map in
 * `templateIcons.ts`, and the spheres are ids from `templateSpheres.ts`. Sample items repeat the
 * listed category names because applying finds an item's section by that name.
 */
const SKELETON = `{
  "title": "Краткое понятное название сферы (напр. Студия автозвука)",
  "subtitle": "Подзаголовок (напр. Установка акустики, шумоизоляция, подиумы)",
  "description": "Описание: что входит в учет, категории и оборудование (1-2 предложения)",
  "icon": "Hammer | Code | ShoppingBag | Wrench | Truck | Sparkles | Coffee | Scissors | Laptop | Factory | Cpu | Music | Camera | Activity",
  "sphere": "construction_service | it_digital | trade_ecom | manufacturing | services_horeca",
  "categories": ["Категория склада 1", "Категория склада 2", "Категория склада 3", "Категория склада 4"],
  "units": ["шт", "компл", "м", "кг"],
  "baseAccounts": ["Основной расчетный счет", "Торговый эквайринг (Касса)", "Подотчет снабженца"],
  "expenseCategories": ["Закупка материалов", "Зарплата мастеров", "Аренда помещения"],
  "sampleItems": [
    { "name": "Название позиции 1", "category": "Категория склада 1", "unit": "шт", "quantity": 5, "minQuantity": 2, "description": "Пояснение позиции" },
    { "name": "Название позиции 2", "category": "Категория склада 2", "unit": "упак", "quantity": 10, "minQuantity": 3, "description": "Пояснение позиции" },
    { "name": "Название позиции 3", "category": "Категория склада 1", "unit": "компл", "quantity": 2, "minQuantity": 1, "description": "Пояснение позиции" },
    { "name": "Название позиции 4", "category": "Категория склада 3", "unit": "м", "quantity": 50, "minQuantity": 15, "description": "Пояснение позиции" },
    { "name": "Название позиции 5", "category": "Категория склада 4", "unit": "шт", "quantity": 4, "minQuantity": 1, "description": "Пояснение позиции" }
  ]
}`;

/** The orchestrator knows this request by its first words. */
export const templatePrompt = (description: string): string =>
  [
    `Сгенерируй готовую отраслевую структуру склада и финансов для SaaS системы учета Doroz по запросу: "${description}".`,
    'Ответь СТРОГО одним валидным JSON-объектом без лишнего markdown и текста в таком формате:',
    SKELETON,
  ].join('\n');
