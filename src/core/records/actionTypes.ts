/** Everything that the assistant can carry out, as its cards and the history call it. */
const ACTION_LABELS = {
  PAY_DEBT: 'Выплата долга',
  TRANSFER_MONEY: 'Перевод между счетами',
  REMEMBER_FACT: 'Запомнить заметку',
  FORGET_FACT: 'Удалить заметку',
  QUERY_WORKSPACE: 'Проверить данные',
  ADD_TASK_COMMENT: 'Добавить комментарий',
  UPDATE_TASK_ASSIGNEES: 'Изменить исполнителей',
  UPDATE_TASK_RESOURCES: 'Изменить состав задачи',
  UPDATE_TEAM_ACCESS: 'Изменить доступ участника',
  CREATE_TASK_DRAFT: 'Создать задачу',
  UPDATE_TASK_DRAFT: 'Изменить задачу',
  PROPOSE_STATUS_CHANGE: 'Изменить статус',
  CREATE_INVENTORY_EVENT_DRAFT: 'Инвентарное событие',
  UPDATE_INVENTORY_EVENT_DRAFT: 'Изменить операцию',
  DELETE_INVENTORY_EVENT_DRAFT: 'Отменить операцию',
  CREATE_ASSET_DRAFT: 'Зарегистрировать актив',
  CREATE_ASSET_SECTION_DRAFT: 'Создать раздел',
  UPDATE_ASSET_DRAFT: 'Изменить ресурс',
  UPDATE_ASSETS_BATCH: 'Изменить ресурсы',
  UPDATE_ASSET_SECTION_DRAFT: 'Изменить раздел',
  ARCHIVE_TASKS_BATCH: 'Удалить задачи',
  GENERATE_DOCUMENT: 'Создать документ',
  UPDATE_DOCUMENT_DRAFT: 'Изменить документ',
  UPDATE_DOCUMENTS_BATCH: 'Переименовать документы',
  GENERATE_IMAGE: 'Сгенерировать изображение',
  OPEN_APP_VIEW: 'Открыть экран',
  UPDATE_PROFILE_DRAFT: 'Изменить настройки',
  CREATE_TEAM_INVITE: 'Пригласить в команду',
};

/** A new one does not compile until it stands in `ACTIONS` and `EXECUTORS` too. */
export type ActionType = keyof typeof ACTION_LABELS;

/** Stored threads and the history still hold these. */
const FORMER_ACTION_LABELS = {
  CREATE_MEMORY_DRAFT: 'Записать в память',
  UPDATE_MEMORY_DRAFT: 'Изменить запись памяти',
  REQUEST_CLARIFICATION: 'Уточнение',
  PREPARE_RESULT_SUMMARY: 'Сводка результата',
};

export const ACTION_TYPE_LABELS: Readonly<Record<string, string>> = { ...ACTION_LABELS, ...FORMER_ACTION_LABELS };
