/** Shown translated: `tx(AUTH_FORM_MESSAGES.emailRequired)`. */
export const AUTH_FORM_MESSAGES = {
  emailRequired: 'Укажите электронную почту.',
  emailInvalid: 'Проверьте адрес почты: он похож на имя@компания.ru.',
  emailsSame: 'Это ваш нынешний адрес. Укажите другой.',
  passwordRequired: 'Введите пароль.',
  passwordShort: 'Пароль слишком короткий: нужно не менее 6 символов.',
  nameRequired: 'Укажите имя и фамилию.',
  emailOtpRequired: 'Введите код из письма.',
  emailOtpInvalid: 'В коде должно быть 6 цифр.',
} as const;

export function isValidEmail(text: string): boolean {
  return /^[^\s@]+@[^\s@.]+(\.[^\s@.]+)+$/.test(text.trim());
}
