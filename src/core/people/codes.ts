/** What a screen, or whoever passes a code on, writes before it. */
const LABEL =
  /^[\s«"“]*(?:(?:мой|твой|ваш|my|your|team|workspace|family)\s+)?(?:id|код|code)(?:\s+(?:команды|семьи|пространства|приглашения))?(?![\p{L}\d])/iu;

/** The code of a person or a space as it is stored, from however it was passed on: «ID · E29B541C», «e29b 541c». */
export const readCode = (text: string): string =>
  text
    .replace(LABEL, '')
    .replace(/[\s#·:.,«»"“”–—-]/g, '')
    .toUpperCase();
