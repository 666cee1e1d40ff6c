import { Fragment, type ReactNode, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';

interface PresenceProps {
  open: boolean;
  children: ReactNode;
  /** Called when the exit has ended and nothing is left in the page. */
  onGone?: () => void;
}

/**
 * Keeps its last children in the page until their exit animation has ended. While they leave, their frame carries
 * `data-leaving`, by which the stylesheet starts the exit, and nothing in it can be reached any more. What is opened
 * again meanwhile begins anew.
 */
export function Presence({ open, children, onGone }: PresenceProps) {
  const frame = useRef<HTMLDivElement>(null);
  const lastShown = useRef<ReactNode>(null);
  const [present, setPresent] = useState(open);
  const [opening, setOpening] = useState({ open, count: 0 });
  if (open && !present) setPresent(true);
  if (open !== opening.open) setOpening({ open, count: opening.count + Number(open) });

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
      <Fragment key={opening.count}>{open ? children : lastShown.current}</Fragment>
    </div>
  );
}

function canEnd(animation: Animation): boolean {
  return animation.effect?.getComputedTiming().endTime !== Number.POSITIVE_INFINITY;
}
