/** How the name sounds in a dictated message. */
const HEARD = ['дуроз', 'дороз'];

/** How people and old texts call the assistant; wherever its name is looked for, all of these count. */
export const PERSONA_NAMES = ['duroz', 'doroz', 'dirud', 'zozo', ...HEARD];
