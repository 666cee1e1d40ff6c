/** The row changed since it was read, vanished, or moved to another workspace. The form keeps the member's input. */
export class CardConflictError extends Error {
  override name = 'CardConflictError';

  constructor() {
    super(
      'Карточка изменилась или больше недоступна. Ваш ввод сохранён в форме. Откройте карточку заново, чтобы увидеть актуальные данные.',
    );
  }
}
