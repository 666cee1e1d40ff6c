import { useState } from 'react';
import { readCardDraft, useCardDraft } from './cardDraft.ts';
import { carryOver } from './carryOver.ts';
import { isSameValue } from './sameValue.ts';

interface CardFormOptions<Card, Form> {
  /** The card as it is stored now; for a new one, the empty form. */
  card: Card;
  /** From `cardDraftKey`. Give the component a React `key`, so that another card is another form. */
  draftKey: string;
  formOf: (card: Card) => Form;
  /** Whether there is something to save; by default, any field that differs from those of the baseline. */
  isChanged?: (form: Form, baseline: Card) => boolean;
  /** Who may only read has no draft. */
  canEdit?: boolean;
  /** Carries a changed form over to a newer row of the card; null when that would hide a conflict. */
  follow?: (edit: CardEdit<Card, Form>, card: Card) => CardEdit<Card, Form> | null;
}

export interface CardEdit<Card, Form> {
  form: Form;
  /** What the edit began from. `guardedCardUpdate` saves against it, also after a reload. */
  baseline: Card;
  /** Somebody else has changed the same fields since they were typed. */
  replacesOthers?: boolean;
}

/** The fields of a card. While nothing is changed they follow the card; what is typed survives a reload. */
export function useCardForm<Card, Form>(options: CardFormOptions<Card, Form>) {
  const { card, draftKey, formOf, canEdit = true, follow = () => null } = options;
  const [restored, setRestored] = useState(() => (canEdit ? readEdit<Card, Form>(draftKey) : undefined));
  const [edit, setEdit] = useState(() =>
    restored ? (follow(restored, card) ?? carryOver(restored, card, formOf)) : { baseline: card, form: formOf(card) },
  );
  const [version, setVersion] = useState(0);
  const { form, baseline } = edit;
  const isChanged = options.isChanged ? options.isChanged(form, baseline) : !isSameValue(form, formOf(baseline));

  const startAnew = (start: Card, fields = formOf(start)) => {
    setEdit({ baseline: start, form: fields });
    setRestored(undefined);
    setVersion((count) => count + 1);
  };

  // A list hands over new rows with every load, mostly of the same content.
  const [seen, setSeen] = useState(card);
  if (seen !== card && !isSameValue(seen, card)) {
    setSeen(card);
    if (isChanged) setEdit(follow(edit, card) ?? edit);
    else startAnew(card);
  }

  const discardDraft = useCardDraft(draftKey, edit, canEdit && isChanged);

  return {
    form,
    baseline,
    isChanged,
    wasRestored: restored !== undefined && isChanged,
    replacesOthers: edit.replacesOthers === true,
    /** Moves on whenever the fields start anew. */
    version,
    change: (fields: Partial<Form>) => setEdit((present) => ({ ...present, form: { ...present.form, ...fields } })),
    /** The edit goes on from a saved card. `unsaved` is the form when a part of it was refused, and stays a draft. */
    continueFrom(saved: Card, unsaved?: Form) {
      if (!unsaved) discardDraft();
      startAnew(saved, unsaved);
    },
    /** Drops what was typed. */
    discard() {
      discardDraft();
      startAnew(card);
    },
  };
}

function readEdit<Card, Form>(draftKey: string): CardEdit<Card, Form> | undefined {
  const edit = readCardDraft<CardEdit<Card, Form>>(draftKey);
  return edit?.form && edit.baseline ? edit : undefined;
}
