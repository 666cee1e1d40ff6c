import type { INVENTORY_EVENT_TYPES } from './stockVocabulary.ts';

export type StockMoveType = (typeof INVENTORY_EVENT_TYPES)[number];

export interface MovementWord {
  type: StockMoveType;
  /** «спиши» */
  order?: string;
  /** «списать» */
  infinitive?: string;
  /** «списали», «списано» */
  told?: string;
  /** «списание» */
  noun?: string;
  /** What questions and advice know, too. As an order it may say more: «продали 3 торта» brings money. */
  spoken?: string;
}

export const PAST = 'л[аио]?';

/** Behind «пришли» it is to be sent: «пришли мне выдачи», «пришли за неделю отчёт». */
const TO_SEND = `,?(?: (?:мне|нам|сюда|пожалуйста|сколько|что)\\>|(?: [а-яё]{1,12}){0,3} (?:${`отчет аналитик остатк сводк выписк ведомост инвентариз баланс список
  файл таблиц накладн документ пдф pdf excel эксел xls (?:рас|при)ходы?\\> (?:выдач|продаж|операци|долг)и\\> (?:списани|поступлени|движени)[ея]\\>`
  .split(/\s+/)
  .join('|')}))`;

/** «Забрали», «вернули»: to us or from us. */
export const EITHER_WAY = '(?:забра|взя|верну)';

/** Every word that moves goods, as pieces for `russian` patterns. Whatever reads texts knows it from here. */
export const MOVEMENT_WORDS: readonly MovementWord[] = [
  {
    type: 'written_off',
    order: 'спиши',
    infinitive: 'списать',
    told: `списа(?:${PAST}|н[аоы]?)`,
    noun: 'списание',
    spoken: `списыва${PAST}|(?:вы(?:броси|кину|ли)|(?:ис)?порти|раз(?:би|дави|ли)|(?:рас|про)сыпа|слома|порва|(?:по|у)теря|укра|помя|пропа|(?:за|у)вя|(?:с|пере)горе|зачерстве|отсыре|с?гни|погну|тресну|лопну)(?:л[аои]?|[нт][аоы]?)(?:с[ья])?|(?:(?:про|за|с)(?:тух|сох|кис|горк)|с?дох|погиб)(?:л[аои])?|испорчен[аоы]?|брак(?:ован[а-яё]{1,3})?|недостач[аиу]|вы(?:брос[иь]|кинь)(?:те)?`,
  },
  {
    type: 'received',
    told: `приш(?:ел|л[ао]?|ли(?!${TO_SEND}))`,
    spoken: `(?:при|за)(?:вез(?:${PAST})?|вози${PAST})|прин[её]с(?:${PAST})?`,
  },
  {
    type: 'received',
    told: `поступи${PAST}`,
    noun: 'поступление',
    spoken: `получ(?:[иа]${PAST}|ен[аоы]?)|(?:ис|на)пек(?:${PAST})?|изготови${PAST}`,
  },
  {
    type: 'received',
    order: 'прими',
    infinitive: 'принять',
    told: `приня(?:${PAST}|т[аоы]?)`,
    spoken: `при[её]мк[а-я]{1,2}|верну${PAST}(?:с[ья])?|возврат[а-я]{0,3}`,
  },
  {
    type: 'received',
    order: 'оприходуй',
    infinitive: 'оприходовать',
    told: `оприходова(?:${PAST}|н[аоы]?)`,
    noun: 'приход',
    spoken: `(?:за)?купи${PAST}|покупа${PAST}`,
  },
  {
    type: 'issued',
    order: 'выдай',
    infinitive: 'выдать',
    told: `выда(?:ю|${PAST}|н[аоы]?)`,
    noun: 'выдача',
    // «Расходники» are goods.
    spoken: `(?:прода|отда|разда|отгрузи|израсходова|(?:про|от|раз|вы)дава|отгружа|съе|скорми|выпи)(?:${PAST}|н[аоы]?)|(?:отда|разда)й(?:те)?|продаж[а-я]{0,2}|расход(?!ник|н)[а-я]{0,3}`,
  },
  {
    type: 'transferred',
    order: 'перемести',
    infinitive: 'переместить',
    told: `перемести${PAST}`,
    noun: 'перемещение',
    spoken: `пере(?:нес|вез|лож|став)(?:и?${PAST}|[иь](?:те)?)?`,
  },
  { type: 'transferred', order: 'перекинь', infinitive: 'перекинуть', told: `перекину${PAST}` },
  {
    type: 'transferred',
    order: 'отправь',
    infinitive: 'отправить',
    told: `отправ(?:и${PAST}|лен[аоы]?)`,
    noun: 'отправка',
  },
  {
    type: 'transferred',
    told: `уш(?:ел|${PAST})`,
    noun: 'уход',
    spoken: `(?:от|у)(?:вез|нес)(?:${PAST})?|отвози${PAST}`,
  },
];
