/*
 * Checks that only a swipe far enough to the left answers a message, and that it does so once. The
 * events are dispatched straight to the text, inside one `act`.
 */
import { act, cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { SwipeReplyRow } from './SwipeReplyRow.tsx';

afterEach(cleanup);

// Each swipe starts at 300: ending at 200 is 100 px to the left, 270 is 30 px, below the 42
// needed, and 400 counts as none.
test.each([
  ['a quick swipe to the left', 200, 1],
  ['one that stops short', 270, 0],
  ['one to the right', 400, 0],
])('%s', (_, endsAt, replies) => {
  const onReply = vi.fn();
  render(
    <SwipeReplyRow onReply={onReply} onLongPress={() => {}}>
      Маяки выставили
    </SwipeReplyRow>,
  );
  const message = screen.getByText('Маяки выставили');
  const at = (type: string, clientX: number) =>
    message.dispatchEvent(new PointerEvent(type, { clientX, button: 0, bubbles: true, pointerId: 1 }));
  // All three reach a busy page before it renders again.
  act(() => {
    at('pointerdown', 300);
    at('pointermove', endsAt);
    at('pointerup', endsAt);
  });
  expect(onReply).toHaveBeenCalledTimes(replies);
});
