/** Why an action stops, in Russian words for the user. Whatever else is thrown is a failure that nobody expected. */
export class ActionStop extends Error {
  readonly tone: 'warning' | 'error';
  readonly title: string;

  constructor(tone: 'warning' | 'error', title: string, message = '') {
    super(message);
    this.tone = tone;
    this.title = title;
  }
}

/** The task has steps that nobody has ticked yet. */
export class StepsLeft extends ActionStop {
  constructor() {
    super('warning', 'Сначала отметьте все пункты списка');
  }
}

/** An important task needs a solution or an attachment before it can be closed. */
export class ProofMissing extends ActionStop {
  constructor() {
    super('warning', 'Нужно доказательство', 'Добавьте комментарий «Решение» или приложите фото/голос.');
  }
}
