/**
 * Picks the one question to put to the user for a list of fields. The order of the rows decides,
 * not that of the list: for `due_date` and `title` the question is about the title, whose row
 * comes first. The field names in a row are separated by spaces, and any one of them is enough.
 * Fields without a row give null.
 */
const QUESTIONS: readonly [fields: string, question: string][] = [
  ['title name', 'Как это назвать?'],
  ['status proposed_status', 'Что сделать с задачей: начать, отложить, закрыть или удалить?'],
  ['priority', 'Какой приоритет поставить: высокий, обычный или низкий?'],
  ['due_date', 'На какой день поставить срок?'],
  ['repeat_rule', 'Как часто это повторять?'],
  ['estimated_hours', 'Сколько часов на это нужно?'],
  ['quantity quantity_change', 'Какое количество записать?'],
  ['event_type', 'Это приход, выдача или списание?'],
  ['asset_id', 'О какой позиции речь?'],
  ['from_asset_id', 'С какого счёта?'],
  ['to_asset_id', 'На какой счёт?'],
  ['debt_asset_id', 'О каком долге речь?'],
  ['cash_asset_id', 'С какого счёта заплатить?'],
  ['assignee_ids', 'Кого назначить?'],
  ['member_id', 'О ком речь?'],
  ['content', 'Что написать?'],
  ['view', 'Какой раздел открыть?'],
  ['id', 'О какой записи речь? Назовите её.'],
  ['ids', 'О каких записях речь? Назовите их.'],
];

/** What the user is asked when a model could not say one of these fields in a way that means something. */
export const questionFor = (fields: readonly string[]): string | null =>
  QUESTIONS.find(([asked]) => asked.split(' ').some((field) => fields.includes(field)))?.[1] ?? null;
