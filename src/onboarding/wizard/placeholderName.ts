/** What an account gets in place of a name when none was given: a stand-in word or a phone number. */
export const isPlaceholderName = (name: string | null | undefined): boolean =>
  /^(|Пользователь|User|\+.*|\d+)$/.test(name?.trim() ?? '');
