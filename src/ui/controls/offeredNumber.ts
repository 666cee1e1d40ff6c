import type { SyntheticEvent } from 'react';

type FieldEvent = SyntheticEvent<HTMLInputElement>;

/** What a field held when it got the focus, until it is pressed. */
const offered = new WeakMap<HTMLInputElement, string>();
/** The same for a field that was pressed, until its cursor is placed. */
const pressed = new WeakMap<HTMLInputElement, string>();

function selectOffered(field: HTMLInputElement): void {
  const text = pressed.get(field);
  pressed.delete(field);
  if (field.value === text) field.select();
}

/**
 * Properties of a field for a number: whoever types 5 over an offered 1 means 5, not 15. A dialog may have put the focus
 * there before the field is pressed; only the next press places the cursor.
 */
export const OFFERED_NUMBER = {
  onFocus({ currentTarget: field }: FieldEvent) {
    offered.set(field, field.value);
    field.select();
  },
  onClick({ currentTarget: field }: FieldEvent) {
    const text = offered.get(field);
    offered.delete(field);
    if (text === undefined) return;
    pressed.set(field, text);
    // A press on selected text places the cursor only after this event.
    requestAnimationFrame(() => selectOffered(field));
  },
  /** On a busy page the first key can come before the next frame. */
  onKeyDownCapture: ({ currentTarget: field }: FieldEvent) => selectOffered(field),
};
