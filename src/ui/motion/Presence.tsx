import { type ReactNode, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';

interface PresenceProps {
  open: boolean;
  children: ReactNode;
  /** Called when the exit has ended and nothing is left in the page. */
  onGone?: () => void;
}

/**
 * Keeps its last children in the page until their exit animation has ended. While they leave, their frame carries
 * `data-leaving`, by which the stylesheet starts the exit, and nothing in it can be reached any more.
 */
export function Presence({ open, children, onGone }: PresenceProps) {
  const frame = useRef<HTMLDivElement>(null);
  const lastShown = useRef<ReactNode>(null);
  const [present, setPresent] = useState(open);
  if (open && !present) setPresent(true);

  const reportGone = useEffectEvent(() => onGone?.());

  useLayoutEffect(() => {
    if (open) lastShown.current = children;
  });

  useLayoutEffect(() => {
    if (open || !present) return;
    let reopened = false;
    const leave = () => {
      if (reopened) return;
      lastShown.current = null;
      setPresent(false);
      reportGone();
    };
    const exits = frame.current?.getAnimations?.({ subtree: true }).filter(canEnd) ?? [];
    if (exits.length === 0) leave();
    else void Promise.allSettled(exits.map((exit) => exit.finished)).then(leave);
    return () => {
      reopened = true;
    };
  }, [open, present]);

  if (!open && !present) return null;
  return (
    <div ref={frame} className="contents" data-leaving={open ? undefined : ''} inert={!open}>
      {open ? children : lastShown.current}
    </div>
  );
}

function canEnd(animation: Animation): boolean {
  return animation.effect?.getComputedTiming().endTime !== Number.POSITIVE_INFINITY;
}
