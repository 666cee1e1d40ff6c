const COMPANY_FORMS = /^(?:ооо|оао|зао|пао|ао|ип|кфх|нко|ано|гуп|муп|тоо|llc|ltd|inc|gmbh)\.?$/i;

/** Whether a name is a company's: «ИП Зайцева» has no first name to shorten. */
export const isCompanyName = (name: string): boolean => name.trim().split(/\s+/).some(isForm);

/** The first letters of a name's first two words. The form and the quotes of «ООО "Лес"» are no part of its name. */
export function initialsOf(name: string): string {
  const words = name.split(/\s+/).filter((word) => /[\p{L}\p{N}]/u.test(word));
  const named = words.filter((word) => !isForm(word));
  return (named.length > 0 ? named : words)
    .slice(0, 2)
    .map((word) => word.match(/[\p{L}\p{N}]/u)![0])
    .join('')
    .toUpperCase();
}

function isForm(word: string): boolean {
  return COMPANY_FORMS.test(word);
}
