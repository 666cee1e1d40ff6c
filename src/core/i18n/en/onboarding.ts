/**
 * Maps the Russian wording of the introduction and the guided course to English, with the whole
 * source sentence as the key, so changing even a full stop in a key makes it a different entry.
 * The Record<string, string> type accepts any string as an index, so the compiler won't report a
 * key that has no entry. Names in braces must be spelled alike in key and value: with n as 2 and
 * total as 5, “{n} of {total}” is meant to read “2 of 5”. The sample task runs through several
 * entries, so its 2 cables, 4 connectors and “main warehouse → client site” have to change
 * together.
 */
export const EN_ONBOARDING: Record<string, string> = {
  'Монтаж оборудования на объекте': 'Equipment installation on site',
  Инженер: 'Engineer',
  '2 кабеля и 4 разъёма': '2 cables and 4 connectors',
  'основной склад → объект заказчика': 'main warehouse → client site',
  'Duroz ждёт ответа': 'Doroz is waiting for an answer',
  'Есть незавершённые предложения': 'Some proposals are still open',
  'Duroz предложила действия, которые требуют вашего решения. Перейдите к соответствующему разделу, чтобы подтвердить или отклонить.':
    'Doroz has proposed actions that need your decision. Go to their section to confirm or decline them.',
  'Чат с Dudedu: есть предложения, ожидающие решения': 'Chat with Doroz: proposals await your decision',
  'Задача: {title}': 'Task: {title}',
  '1. ИИ-ассистент Duroz': '1. Doroz AI assistant',
  'Один голосовой или текстовый запрос задаёт результат, исполнителя, материалы и маршрут: «{prompt}»':
    'One spoken or typed request sets the result, the assignee, the materials and the route: “{prompt}”',
  '2. Близкие, коллеги и права доступа': '2. Family, colleagues and access permissions',
  'Скопируйте код команды в Профиле. Доступ к задачам, складу и документам задаётся отдельно правами пространства.':
    "Copy the team's code in your Profile. Access to tasks, stock and documents is set separately, by the workspace's rights.",
  '3. Прозрачное выполнение задач': '3. Transparent task completion',
  'Исполнитель вводит код, принимает приглашение, проверяет материалы и нажимает «Принять», а затем «Завершить».':
    'The assignee enters code, accepts invite, reviews materials, presses “Accept”, then “Complete”.',
  '4. Запасы и расходы под контролем': '4. Keep track of supplies and expenses',
  'При подтверждении операции меняется остаток. История помогает проверить приход, выдачу и расход материалов.':
    'Confirmed operations update stock. Use history to review receipts, issues and material usage.',
  '5. Управление доступом': '5. Manage access',
  'Удаляйте из команды тех, кому больше не нужен доступ. Перед обновлением ключей прочитайте условия доступа к истории сообщений.':
    'Remove members who no longer need access. Read the message history implications before updating keys.',
  'Создай задачу инженеру: смонтировать оборудование на объекте к пятнице. Материалы: 2 кабеля и 4 разъёма. Откуда → Куда: основной склад → объект заказчика.':
    'Create a task for the engineer: install equipment on site by Friday. Materials: 2 cables and 4 connectors. From → To: main warehouse → client site.',
  'Приватность и совместная работа': 'Privacy and teamwork',
  'Памятка регламентов': 'Quick reference',
  'Приватность переписки и рабочих данных': 'Privacy of conversations and work data',
  'Переписка хранится на сервере без сквозного шифрования; в приложении её видят только участники чата. Общие рабочие данные и запросы Zerud обрабатываются сервисом с учётом прав доступа.':
    "Conversations are stored on the server without end-to-end encryption; in the app only the chat's members see them. Shared work data and requests to Doroz are processed by the service according to access rights.",
  'Доступ участников и история сообщений': "Members' access and message history",
  'Удалите участника из команды, чтобы закрыть доступ к общим данным. Перед обновлением ключей прочитайте предупреждение: оно объясняет, как изменится доступ к истории.':
    'Remove a member from the team to end their access to shared data. Before renewing the keys, read the warning: it explains how access to the history changes.',
  'Приглашения близким и коллегам': 'Inviting family and colleagues',
  'У каждого пользователя есть уникальный код (напр. {code}). Чтобы начать личную переписку или добавить человека в команду, нажмите «Новый чат» в разделе «Чаты» или перейдите в Профиль и введите код коллеги.':
    "Every user has a unique code (e.g. {code}). To start a direct chat or add somebody to your team, press “New chat” in “Chats”, or go to your Profile and enter your colleague's code.",
  'Сквозная связь: Задачи → Склад → Финансы': 'One chain: Tasks → Stock → Finances',
  'Добавьте к задаче материалы и их количество. При подтверждённом завершении будет учтён расход. Готовые акты и другие файлы ищите в разделе «Документы».':
    'Add materials and their quantities to a task. When its completion is confirmed, their use is recorded. Finished certificates and other files are in “Documents”.',
  'Шаблоны ниши': 'Templates for your trade',
  'Готовые отраслевые профили': 'Ready industry profiles',
  'Стройка, IT, автосервис, селлеры, аренда': 'Construction, IT, car service, sellers, rental',
  'Короткие пошаговые инструкции': 'Short step-by-step guides',
  Пройдено: 'Finished',
  'Интерактивный маршрут': 'Interactive course',
  'Пройти обучение заново': 'Take the course again',
  'Показать пошаговый путь': 'Show me step by step',
  'Duroz → Команда → Задача → Склад → Касса → Документы → Ключи':
    'Doroz → Team → Task → Warehouse → Cash → Documents → Keys',
  DUROZ: 'DOROZ',
  'Дальше — {label}': 'Next: {label}',
  '{n} из {total}': '{n} of {total}',
  Дальше: 'Next',
  'Задача через Dirud': 'A task through Doroz',
  'Исполнитель, материалы и явный маршрут.': 'Assignee, materials and a clear route.',
  'Один рабочий запрос': 'One request',
  'Скажите, что должно быть сделано, кто отвечает и к какому сроку.':
    'Say what has to be done, who is responsible and by when.',
  'Материалы и маршрут': 'Materials and route',
  'Материалы: 2 кабеля и 4 разъёма. Откуда → Куда: основной склад → объект заказчика.':
    'Materials: 2 cables and 4 connectors. From → To: main warehouse → client site.',
  'Проверьте перед записью': 'Check before saving',
  'Duroz покажет карточку. Проверьте исполнителя, материалы и обе точки маршрута.':
    'Doroz shows a card. Check the assignee, the materials and both ends of the route.',
  Приглашение: 'Invitation',
  'Добавьте исполнителя в команду по коду.': 'Add the assignee to your team by code.',
  'Приглашение сотрудника': 'Inviting an employee',
  'Скопируйте код команды в Профиле и отправьте коллеге.':
    "Copy the team's code in your Profile and send it to your colleague.",
  'Подключение к команде': 'Joining the team',
  'Коллега вводит код, принимает приглашение и видит назначенную задачу.':
    'Your colleague enters the code, accepts the invitation and sees the assigned task.',
  Выполнение: 'Doing the work',
  'Исполнитель принимает и завершает задачу.': 'The assignee accepts and completes the task.',
  'Принять задачу': 'Accept task',
  'Исполнитель проверяет материалы и маршрут, затем нажимает «Принять».':
    'The assignee checks the materials and the route, then presses “Accept”.',
  'Завершить задачу': 'Complete task',
  'После выполнения исполнитель нажимает «Завершить» и фиксирует результат.':
    'When the work is done, the assignee presses “Complete” and records the result.',
  'Результат в ресурсах': 'The result in resources',
  'Завершение обновляет место материалов.': 'Completion updates where the materials are.',
  'Откройте ресурсы': 'Open resources',
  'Остатки — что лежит сейчас. Движения — приход и выдача.':
    'Balances are what is there now. Movements are receipts and issues.',
  'Проверьте остатки и проводку': 'Check the balances and the entry',
  '2 кабеля и 4 разъёма перемещены; операция хранит «основной склад → объект заказчика».':
    '2 cables and 4 connectors were moved; the operation holds “main warehouse → client site”.',
  'Этикетка на позицию': 'A label for an item',
  'QR и штрихкод на кабель — наклейка, сканер, учёт.': 'A QR and a barcode on the cable: sticker, scanner, records.',
  'Касса и валюта': 'Cash and currency',
  'Доход, расход, перевод и курс валют.': 'Income, expense, transfer and exchange rates.',
  'Касса и кнопки': 'The till and its buttons',
  'Приход, расход и перевод — те же кнопки, что в работе.':
    'Income, expense and transfer: the same buttons as in real work.',
  'Валюта учёта': 'Book currency',
  'Нажмите USD или EUR — суммы пересчитываются по курсу.':
    'Press USD or EUR, and the amounts are converted at the rate.',
  'Результат P&L': 'P&L result',
  'Поступления минус расходы. Счета и долги рядом.': 'Income minus expenses. Accounts and debts stand beside it.',
  'Документы и акты': 'Documents and certificates',
  'Акт и накладная собираются сами.': 'The certificate and the delivery note put themselves together.',
  'Акт за минуту': 'A certificate in a minute',
  'Закрыли задачу — акт с позициями и суммой уже готов.':
    'Close a task, and the certificate with its items and amount is ready.',
  'Выгрузить PDF': 'Export a PDF',
  'PDF или Excel уходят заказчику без ручной вёрстки.': 'A PDF or Excel file goes to the client without manual layout.',
  'Ключи и аудит': 'Keys and audit',
  'Кто списал, кто видит, чьи ключи.': 'Who wrote off, who can see, whose keys.',
  'Журнал аудита': 'Audit log',
  'Кто списал кабель и когда. Строка не стирается.': 'Who wrote off the cable, and when. The line cannot be erased.',
  'Доступ по правам': 'Access by rights',
  'Чаты и склад видят только участники, которым вы их открыли.':
    'Only the members you let in see the chats and the stock.',
  'Уволили сотрудника — удалите его из команды, а прежнюю переписку закройте.':
    'When an employee leaves, remove them from the team and close the earlier conversation.',
  'Начните с полезного': 'Start with something useful',
  'Откройте своё пространство сразу или настройте его с помощью готового шаблона.':
    'Open your workspace right away, or set it up from a ready template.',
  Пропустить: 'Skip',
  'Перейти к Zerud': 'Go to Doroz',
  'Короткое знакомство': 'A short introduction',
  '4 простых шага системы': '4 simple steps',
  'Настроить для бизнеса': 'Set up for business',
  'Готовые шаблоны бизнеса': 'Ready business templates',
  '11 отраслевых профилей: стройка, IT, селлеры, автосервис, аренда':
    '11 industry profiles: construction, IT, sellers, car service, rental',
  'Готовые кассы, статьи расходов и категории материалов': 'Ready tills, expense items and categories of materials',
  'Разверните готовую структуру склада, счетов и номенклатуры в 1 клик под вашу нишу.':
    'Set up a ready structure of stock, accounts and items for your trade in one click.',
  'Выбрать шаблон бизнеса': 'Choose a business template',
  'Duroz помогает словами': 'Doroz helps in plain words',
  'Спросите совет или напишите: «Создай задачу купить продукты завтра». Позже можно попросить перенести срок или изменить описание.':
    'Ask for advice, or write: “Create a task: buy groceries tomorrow”. Later you can ask to move the date or change the description.',
  'Общайтесь с близкими и коллегами': 'Talk to family and colleagues',
  'Личные сообщения, фото и звонки — в Чатах. Для семьи или команды создайте общее пространство и отправьте приглашение по коду из Профиля.':
    'Direct messages, photos and calls are in Chats. For a family or a team, create a shared workspace and invite people by code from your Profile.',
  'Все планы — в Делах': 'All plans are in Tasks',
  'Личные задачи, семейные покупки и поручения команде. Исполнитель принимает задачу, обсуждает детали и нажимает «Завершить».':
    "Personal tasks, family shopping and the team's assignments. The assignee accepts a task, discusses the details and presses “Complete”.",
  'Подключайте нужное постепенно': 'Add what you need step by step',
  'Начните с общения и задач. Бюджет поможет с деньгами, Ресурсы — с вещами и материалами, Документы — с файлами. Всё сразу настраивать не нужно.':
    'Start with chats and tasks. Budget helps with money, Resources with things and materials, Documents with files. There is no need to set up everything at once.',
  'Не удалось сохранить имя. Попробуйте ещё раз.': 'Could not save the name. Try again.',
  'Не удалось сохранить название пространства.': 'Could not save the name of the workspace.',
  'Отраслевые шаблоны': 'Industry templates',
};
