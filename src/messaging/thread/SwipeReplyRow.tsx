/*
 * Lets a message be dragged to the left to answer it or held to select it. Each pointer event goes
 * first to `useLongPress` and then to the drag. The drag is kept in a ref, so the next event sees
 * it at once, while the `shift` state serves the picture and the haptic tick. Pressing opens a
 * drag, moving settles its direction, and releasing judges the distance.
 */
import Reply from 'lucide-react/icons/reply';
import { type PointerEvent, type ReactNode, useRef, useState } from 'react';
import { hapticSelection } from '../../ui/motion/haptics.ts';
import { swallowNextClick, useLongPress } from '../../ui/motion/useLongPress.ts';

interface SwipeReplyRowProps {
  children: ReactNode;
  /** Without it the message stays where it is. */
  onReply?: () => void;
  onLongPress: () => void;
  disabled?: boolean;
}

/**
 * Up to this distance the direction of a drag stays open.
 */
const DIRECTION_PX = 8;
/**
 * Must stay below the longest shift, because the distance is capped before it is compared with
 * this.
 */
const ARMED_PX = 42;
const LONGEST_SHIFT_PX = 60;

/** Dragging a message to the left answers it; holding it selects it. */
export function SwipeReplyRow({ children, onReply, onLongPress, disabled = false }: SwipeReplyRowProps) {
  // `isSideways` is missing until the direction is settled, then true or false to the end of the
  // gesture.
  const drag = useRef<{ x: number; y: number; isSideways?: boolean } | null>(null);
  const [shift, setShift] = useState(0);
  const reset = () => {
    drag.current = null;
    setShift(0);
  };
  // The drag is dropped first, so lifting the finger after a hold finds no distance and does not
  // answer as well.
  const hold = () => {
    reset();
    onLongPress();
  };
  const press = useLongPress(disabled ? undefined : hold);
  // Left is positive. From a start at 100, 70 gives 30, 20 gives the cap of 60, and 150 gives 0.
  const shiftAt = ({ clientX }: PointerEvent) =>
    drag.current?.isSideways ? Math.min(LONGEST_SHIFT_PX, Math.max(0, drag.current.x - clientX)) : 0;

  const start = (event: PointerEvent) => {
    press.onPointerDown(event);
    const target = event.target as Element;
    // React events also bubble out of portals, so the target may lie outside this row's DOM;
    // neither that nor a child with its own drag may start one here.
    const isOwn = event.currentTarget.contains(target) && !target.closest('[data-own-drag]');
    if (!disabled && onReply && isOwn && event.button === 0) drag.current = { x: event.clientX, y: event.clientY };
  };
  const move = (event: PointerEvent) => {
    press.onPointerMove(event);
    if (!drag.current) return;
    const [dx, dy] = [event.clientX - drag.current.x, Math.abs(event.clientY - drag.current.y)];
    // Settled once: 10 px across and 5 down is sideways (10 > 6), while 10 across and 9 down is
    // not (10 < 10.8) and stays so.
    if (Math.max(Math.abs(dx), dy) > DIRECTION_PX) drag.current.isSideways ??= Math.abs(dx) > 1.2 * dy;
    if (!drag.current.isSideways) return;
    // Keeps the events coming here when the pointer leaves the row, which would otherwise abandon
    // the drag.
    event.currentTarget.setPointerCapture(event.pointerId);
    const next = shiftAt(event);
    if (next >= ARMED_PX && shift < ARMED_PX) hapticSelection();
    setShift(next);
  };
  // A quick swipe ends before its last movement is on the screen.
  const release = (event: PointerEvent) => {
    press.onPointerUp();
    const reached = shiftAt(event);
    // Without this the click after a drag would reach the message.
    if (reached > 0) swallowNextClick();
    if (reached >= ARMED_PX) onReply?.();
    reset();
  };
  const abandon = () => {
    press.onPointerCancel();
    reset();
  };

  return (
    <div
      {...press}
      onPointerDown={start}
      onPointerMove={move}
      onPointerUp={release}
      onPointerCancel={abandon}
      onPointerLeave={abandon}
      className={`min-w-0 flex-1 touch-pan-y select-none [-webkit-touch-callout:none] ${shift > 0 ? 'relative' : ''}`}
    >
      <div
        className={shift > 0 ? undefined : 'transition-[translate] duration-220 ease-[cubic-bezier(0.2,0.9,0.3,1)]'}
        style={shift > 0 ? { translate: `${-shift}px` } : undefined}
      >
        {children}
      </div>
      {shift > 10 && (
        <span
          aria-hidden
          className={`absolute inset-y-0 right-1 my-auto grid size-8 place-items-center rounded-full ${shift >= ARMED_PX ? 'bg-accent text-on-accent' : 'bg-card text-muted'}`}
          style={{ opacity: Math.min(1, shift / 35), scale: Math.min(1.15, 0.4 + shift / 45) }}
        >
          <Reply size={16} />
        </span>
      )}
    </div>
  );
}
