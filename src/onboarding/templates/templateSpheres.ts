/**
 * Supplies the sphere filter's options; apart from 'all', an `id` must equal the templates'
 * `sphere` to match.
 */
export const TEMPLATE_SPHERES = [
  { id: 'all', label: 'Все сферы' },
  { id: 'construction_service', label: 'Строительство & Сервис' },
  { id: 'it_digital', label: 'IT & Digital' },
  { id: 'trade_ecom', label: 'Торговля & E-com' },
  { id: 'manufacturing', label: 'Производство' },
  { id: 'services_horeca', label: 'Услуги & Общепит' },
];
