export const EN_EXCHANGE: Record<string, string> = {
  'Ошибка обмена': 'Exchange error',
  'Доступ проверен. Можно сохранить подключение.': 'Access checked. You can save the connection.',
  'Подключение сохранено на паузе. Проверьте направление и включите обмен.':
    'The connection is saved on pause. Check the direction and turn the exchange on.',
  'Автоматический обмен': 'Automatic exchange',
  'Подключите API вашей системы. Выберите загрузку, выгрузку или обмен в обе стороны. Первое включение обработает все активные записи выбранного типа в команде, до 500 записей.':
    "Connect your system's API. Choose import, export or a two-way exchange. The first run takes all of the team's active records of the chosen kind, up to 500.",
  'Добавить подключение': 'Add a connection',
  'Обновить состояние подключений': 'Refresh connection status',
  Система: 'System',
  'Название подключения': 'Connection name',
  'Например: Основная база': 'For example: Main base',
  'Адрес HTTP-сервиса 1С': 'Address of the 1C HTTP service',
  'Токен доступа 1С': '1C access token',
  'Специалист 1С должен опубликовать HTTP-сервис обмена для вашей конфигурации.':
    'A 1C specialist has to publish an exchange HTTP service for your configuration.',
  'Требования к подключению 1С': 'Requirements for connecting 1C',
  'Входящий вебхук Битрикс24': 'Bitrix24 inbound webhook',
  'Вебхуку нужны права на задачи выбранного проекта. Новые задачи будут назначаться указанному сотруднику.':
    'The webhook needs rights to the tasks of the chosen project. New tasks will be assigned to the given employee.',
  'ID проекта Битрикс24': 'Bitrix24 project ID',
  'ID ответственного': 'Assignee ID',
  'Что синхронизировать': 'What to synchronise',
  'Направление обмена': 'Direction of exchange',
  'Записи связываются по ID. Совпадающие названия не объединяются. Удаления не переносятся. Изменения с двух сторон требуют согласования.':
    'Records are linked by ID. Equal names are not merged. Deletions are not carried over. Changes on both sides have to be reconciled.',
  'Проверить подключение': 'Check connection',
  'Сохранить на паузе': 'Save on pause',
  'Не загружать': 'Do not import',
  'Сопоставьте колонки. Несопоставленные поля существующих записей сохранятся.':
    'Map the columns. Unmapped fields of existing records keep their values.',
  'Выгрузить из Dudov': 'Export from Doroz',
  'Скачать шаблон': 'Download template',
  'Выгружаются все активные записи выбранного типа в этой команде, до 500 записей. Служебную колонку _doroz_csv не сопоставляйте с полями внешней системы.':
    "All of this team's active records of the chosen kind are exported, up to 500. Do not map the service column _doroz_csv to a field of the other system.",
  'Файл для обмена': 'File to exchange',
  'Загрузить в Dirud': 'Import into Doroz',
  'CSV / TSV · UTF-8 · до 2 МБ и 500 записей': 'CSV / TSV · UTF-8 · up to 2 MB and 500 records',
  'Проверить изменения': 'Check changes',
  'Журнал завершённых обменов': 'Log of completed exchanges',
  'Как подготовить обмен': 'How to prepare an exchange',
  'Выгрузите нужные данные из внешней системы в CSV с постоянным ID каждой записи. Сохраните файл в UTF-8.':
    'Export the data from the other system to CSV, with a permanent ID for each record. Save the file as UTF-8.',
  'Выберите базу и сопоставьте колонки. Повторная загрузка узнаёт записи по ID, а не по названию.':
    'Choose the base and map the columns. A repeated import recognises records by ID, not by name.',
  'Проверьте изменения и подтвердите импорт. При ошибке весь пакет отменяется.':
    'Check the changes and confirm the import. On an error the whole batch is cancelled.',
  'Для обратного обмена скачайте CSV и настройте сопоставление в загрузчике внешней системы. Сохраняйте внешний ID.':
    "For the way back, download the CSV and set up the mapping in the other system's loader. Keep the external ID.",
  'Это обмен файлами по запросу. Автосинхронизация не подключена. Загрузчик 1С зависит от конфигурации. Внешняя система может создавать новые записи вместо обновления — проверьте её правила обработки ID на небольшом примере.':
    'This is an exchange of files on request, without automatic synchronisation. The 1C loader depends on the configuration. The other system may create new records instead of updating: check how it treats IDs on a small sample.',
  'Задачи Битрикс24: экспортируйте список в Excel, затем сохраните как CSV UTF-8. Для загрузки откройте «Импорт списка → из CSV» и сопоставьте поля по шаблону портала.':
    "Bitrix24 tasks: export the list to Excel, then save it as CSV UTF-8. To import, open “Import list → from CSV” and map the fields by the portal's template.",
  'Инструкция Битрикс24': 'Bitrix24 guide',
  'Первый импорт создаёт новые записи: существующие позиции с другими ID не объединяются по названию. Удаления не переносятся.':
    'The first import creates new records: existing items with other IDs are not merged by name. Deletions are not carried over.',
  'Завершённых обменов пока нет.': 'No completed exchanges yet.',
  'Выгрузка подготовлена': 'Export prepared',
  'Импорт завершён': 'Import completed',
  'Показать все записи': 'Show all records',
  'Есть изменения с обеих сторон или удалённые записи. Согласуйте их: выгрузите актуальные данные Dudov, внесите нужные изменения в файл и проверьте снова.':
    'Some records were changed on both sides or deleted. Reconcile them: export the current Doroz data, make your changes in the file and check again.',
  'Подтвердить импорт': 'Confirm import',
  'Импорт и экспорт CSV': 'CSV import and export',
  'База или портал': 'Base or portal',
  'Например: Основная база 1С': 'For example: Main 1C base',
  'Используйте одно и то же название при каждом обмене. Для другой базы укажите другое название.':
    'Use the same name at every exchange. Give another base another name.',
  'Данные для обмена': 'Data to exchange',
  'Остаток — итоговое количество. Разница попадёт в журнал движений. Касса и денежные счета исключены.':
    'The balance is the final quantity. The difference goes into the movement log. Cash and money accounts are left out.',
  'Название, описание, статус, приоритет и срок. Исполнители, файлы и комментарии остаются в своей системе.':
    'Title, description, status, priority and due date. Assignees, files and comments stay in their own system.',
  'Загружено: {in}. Отправлено: {out}.': 'Imported: {in}. Sent: {out}.',
  'Обмен продолжится в следующем цикле. Сохранённые операции повторно не создают записи.':
    'The exchange will go on in the next cycle. Saved operations never create a record twice.',
  Приостановить: 'Pause',
  'Включить обмен': 'Turn exchange on',
  'Синхронизировать сейчас': 'Synchronise now',
  '1С и Битрикс24': '1C and Bitrix24',
  'Обмен данными команды через API и CSV. Загрузка, выгрузка и синхронизация в обе стороны.':
    "Exchange the team's data by API and CSV. Import, export and two-way synchronisation.",
  'Открыть обмен': 'Open exchange',
  'Обмен настраивает владелец команды.': "The exchange is set up by the team's owner.",
  'Шаблоны Dudov': 'Doroz templates',
  'Начните с готового набора категорий и позиций, затем настройте его под свои дела.':
    'Start with a ready set of categories and items, then fit it to your work.',
  'Открыть шаблоны': 'Open templates',
  'Переезжаете из другого приложения?': 'Moving from another app?',
  'Не начинайте с пустого листа. Расскажите поддержке, откуда и какие данные хотите перенести — поможем подобрать способ переноса в Dirud.':
    "Don't start from a blank page. Tell support which data you want to move and from where, and we will help you find a way to bring it into Doroz.",
  'Обсудить перенос данных': 'Discuss moving data',
  'Обмен выполняется…': 'Exchange in progress…',
  'Товары и остатки': 'Goods and balances',
  'В обе стороны': 'Both ways',
  'Только в Dirud': 'Only into Doroz',
  'Только из Dudov': 'Only from Doroz',
  Приостановлено: 'Paused',
  'В очереди': 'Queued',
  'Нужно согласовать изменения': 'Changes need reconciling',
  'Без изменений': 'Unchanged',
  Конфликт: 'Conflict',
  'Пример задачи': 'Sample task',
  'Для обмена подключитесь к интернету.': 'Connect to the internet to exchange data.',
  'Сервер обмена ещё не обновлён. Обратитесь в поддержку.':
    'The exchange server has not been updated yet. Contact support.',
  'Не удалось завершить обмен. Повторите попытку.': 'The exchange could not be completed. Try again.',
  'Сервер не подтвердил результат обмена.': 'The server did not confirm the result of the exchange.',
  'Не удалось связаться с сервером интеграций.': 'Could not reach the integration server.',
  'Импорт завершён: {n} записей обработано.': 'Import completed: {n} records processed.',
  'Выгрузка подготовлена: {n} записей. Импортируйте файл во внешней системе.':
    'Export prepared: {n} records. Import the file in the other system.',
  'Внешний ID': 'External ID',
  'Срок (ISO 8601)': 'Due date (ISO 8601)',
  'Единица измерения': 'Unit of measure',
  Остаток: 'Balance',
  'Выберите CSV или TSV в кодировке UTF-8.': 'Choose a CSV or TSV file in UTF-8.',
  'Нужен текстовый CSV-файл.': 'A CSV text file is needed.',
  'В одном файле допускается до 500 записей.': 'One file may hold up to 500 records.',
  'Нужна строка с непустыми, разными названиями колонок.': 'A row of distinct, non-empty column names is needed.',
  'В файле нет записей.': 'The file has no records.',
  'Число колонок не совпадает с заголовком. Проверьте разделители.':
    'The number of columns differs from the heading. Check the separators.',
  'Файл больше 2 МБ.': 'The file is larger than 2 MB.',
  'Сохраните файл в кодировке UTF-8 и загрузите снова.': 'Save the file as UTF-8 and upload it again.',
  'Некорректные кавычки в CSV.': 'Misplaced quotes in the CSV.',
  'В CSV не закрыты кавычки.': 'Unclosed quotes in the CSV.',
  'Сопоставьте внешний ID и название.': 'Map the external ID and the name.',
  'Для каждого поля нужна отдельная колонка.': 'Each field needs a column of its own.',

  // What the backend, a connection or a file's line is refused for; a line or a record is named before it
  'Строка {line}: {reason}': 'Line {line}: {reason}',
  'Проверьте поля подключения.': 'Check the fields of the connection.',
  'Укажите название подключения.': 'Enter a name for the connection.',
  'Адрес должен начинаться с https://.': 'The address has to begin with https://.',
  'Токен 1С — не меньше 16 латинских букв, цифр или знаков.':
    'The 1C token needs at least 16 Latin letters, digits or signs.',
  'С Битрикс24 можно обмениваться только задачами.': 'Only tasks can be exchanged with Bitrix24.',
  'ID проекта и ID ответственного — целые числа.': 'The project ID and the assignee ID are whole numbers.',
  'Эта система уже подключена. Чтобы изменить настройки, укажите название её подключения.':
    'This system is connected already. To change its settings, enter the name of its connection.',
  'Под этим названием уже шёл обмен с другой базой или проектом. Укажите другое название.':
    'This name has already exchanged records with another base or project. Enter another name.',
  'Сначала включите обмен.': 'Turn the exchange on first.',
  'Подключение не найдено.': 'The connection was not found.',
  'Войдите в аккаунт, чтобы настроить обмен.': 'Sign in to set up the exchange.',
  'Запрос не поддерживается.': 'The request is not supported.',
  'Такой обмен не поддерживается.': 'This kind of exchange is not supported.',
  'Обмен на этом сервере не настроен.': 'The exchange is not set up on this server.',
  'Ключ сервера изменился. Сохраните подключение заново.': "The server's key has changed. Save the connection again.",
  'Сервис 1С не поддерживает этот обмен. Сверьте его с требованиями к подключению.':
    'The 1C service does not support this exchange. Check it against the requirements for connecting 1C.',
  'Битрикс24 отклонил запрос.': 'Bitrix24 refused the request.',
  'Битрикс24 отклонил запрос. {reason}': 'Bitrix24 refused the request. {reason}',
  'Ответ внешней системы не удалось прочитать. Если это повторится, проверьте адрес.':
    "The other system's answer could not be read. If this happens again, check the address.",
  'Внешняя система просит подождать с запросами.': 'The other system asks for a pause between requests.',
  'Внешняя система временно недоступна.': 'The other system is temporarily unavailable.',
  'Внешняя система отклонила запрос (код {status}).': 'The other system refused the request (code {status}).',
  'Внешняя система перенаправляет запрос. Укажите её окончательный адрес.':
    'The other system redirects the request. Enter its final address.',
  'Адрес внешней системы не найден в интернете. Нужен её публичный адрес HTTPS.':
    'The address of the other system was not found on the internet. Its public HTTPS address is needed.',
  'Сертификат внешней системы не прошёл проверку.': "The other system's certificate could not be verified.",
  'Связь с внешней системой прервалась, или она не отвечает. Попробуйте позже.':
    'The connection to the other system was broken, or it does not answer. Try again later.',
  'Нет доступа к внешней системе. Проверьте адрес и токен.':
    'No access to the other system. Check the address and the token.',
  'Внешняя система присылает слишком много данных.': 'The other system sends too much data.',
  'Во внешней системе больше 500 таких записей, обмен рассчитан на 500.':
    'The other system has more than 500 such records; the exchange is made for 500.',
  'В пространстве больше 500 таких записей, обмен рассчитан на 500.':
    'The workspace has more than 500 such records; the exchange is made for 500.',
  'Укажите название базы, до 100 знаков.': 'Enter the name of the base, up to 100 characters.',
  'Данные изменились после проверки. Проверьте изменения ещё раз.':
    'The data has changed since the check. Check the changes again.',
  'во внешней системе этой записи больше нет.': 'the other system no longer has this record.',
  'изменена во внешней системе, а здесь удалена.': 'changed in the other system, but deleted here.',
  'изменена с обеих сторон. Приведите данные к одному виду в обеих системах.':
    'changed on both sides. Make the data agree in both systems.',
  'изменена с обеих сторон ({fields}). Приведите данные к одному виду в обеих системах.':
    'changed on both sides ({fields}). Make the data agree in both systems.',
  'ID и название обязательны.': 'the ID and the title are required.',
  'внешний ID повторяется.': 'the external ID is repeated.',
  'колонка не найдена.': 'the column was not found.',
  'слишком длинное значение.': 'the value is too long.',
  'слишком большой остаток.': 'the balance is too large.',
  'остаток должен быть неотрицательным числом, до 6 знаков после запятой.':
    'the balance has to be a number of zero or more, with up to 6 decimals.',
  'срок нужен в формате YYYY-MM-DD или ISO 8601 с часовым поясом.':
    'the due date has to be written as YYYY-MM-DD, or as ISO 8601 with a time zone.',
  'несуществующая дата.': 'there is no such date.',
  'неизвестное значение поля «Статус».': 'unknown value in the field “Status”.',
  'неизвестное значение поля «Приоритет».': 'unknown value in the field “Priority”.',
  'слова «касса», «счёт», «деньги», «бюджет» и «долг» отмечают счета и долги. Уберите их из названия и описания товара.':
    'the words «касса», «счёт», «деньги», «бюджет» and «долг» mark accounts and debts. Take them out of the item’s name and description.',
  'касса и денежные счета не участвуют в обмене.': 'cash and money accounts take no part in the exchange.',
};
