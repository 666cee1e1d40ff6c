/** By the numbers of the calendar, Sunday first; pieces for `russian` patterns. */
export const WEEKDAY_STEMS = [
  String.raw`воскресень|вс\>`,
  String.raw`понедельник|пн\>`,
  String.raw`вторник|вт\>`,
  String.raw`сред(?:[ауеы]|ам)\>|ср\>`,
  String.raw`четверг|чт\>`,
  String.raw`пятниц|пт\>`,
  String.raw`суббот|сб\>`,
];

/** Any weekday in any case, as a piece for `russian` patterns. */
export const WEEKDAY = String.raw`(?:${WEEKDAY_STEMS.join('|')})[а-яё]{0,2}\>`;
