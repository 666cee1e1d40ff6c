import { itemStems, nameStems } from '../core/text/matchNames.ts';

const BEHIND_WORD = /(\p{L}+) +(\d{1,2})[./-](\d{1,2})(?![./-]?[\p{L}\d])/gu;

/** «краски 6.1», «воды 0.5»: where goods are called so, it is no date, and gets the comma that no date has. */
export const withSizesOfGoods = (request: string, goods: readonly { name: string }[]): string =>
  request.replace(BEHIND_WORD, (said, word, whole, part) => {
    const isSize = goods.some((item) => {
      const name = ` ${itemStems(item)} `;
      return name.includes(` ${whole} ${part} `) && name.includes(` ${nameStems(word)} `);
    });
    return isSize ? `${word} ${whole},${part}` : said;
  });
