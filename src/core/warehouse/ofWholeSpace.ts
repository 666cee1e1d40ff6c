/**
 * Goods that change their shelf leave one card and come to another. Only those shelves have issued and received them: for
 * the whole space it is one transfer.
 */
export const ofWholeSpace = <Movement extends { event_type?: unknown; half_of?: unknown }>(
  movements: readonly Movement[],
): Movement[] =>
  movements.flatMap((movement) => {
    if (movement.half_of !== 'relocation') return movement;
    return movement.event_type === 'issued' ? { ...movement, event_type: 'transferred' } : [];
  });

/** «Что перенесли из подвала»: what that shelf has issued to another one was moved. */
export const isOfTypes =
  (types: readonly string[]) =>
  ({ event_type, half_of }: { event_type: string; half_of?: unknown }): boolean =>
    types.includes(event_type) ||
    (event_type === 'issued' && half_of === 'relocation' && types.includes('transferred'));
