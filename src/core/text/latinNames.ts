/** How Latin letters are written by ear, the longest first. */
const SOUNDS: Record<string, string> = {
  ...{ xiao: 'сяо', iph: 'айф', sch: 'ш', sh: 'ш', ch: 'ч', ph: 'ф', th: 'т', ck: 'к', oo: 'у', ee: 'и', ei: 'ей' },
  ...{ ya: 'я', yu: 'ю', ia: 'ия', qu: 'кв', a: 'а', b: 'б', c: 'к', d: 'д', e: 'е', f: 'ф', g: 'г', h: 'х', i: 'и' },
  ...{ j: 'дж', k: 'к', l: 'л', m: 'м', n: 'н', o: 'о', p: 'п', q: 'к', r: 'р', s: 'с', t: 'т', u: 'у', v: 'в' },
  ...{ w: 'в', x: 'кс', y: 'и', z: 'з' },
};
const SOUND = new RegExp(Object.keys(SOUNDS).join('|'), 'g');
const SILENT = /([^aeiouy])e$/;

/** «Samsung» as people type it in Russian: «самсунг». Codes and other short words are left as they are. */
export const latinByEar = (word: string): string =>
  /^[a-z]{4,}$/.test(word) ? word.replace(SILENT, '$1').replace(SOUND, (sound) => SOUNDS[sound]) : word;
