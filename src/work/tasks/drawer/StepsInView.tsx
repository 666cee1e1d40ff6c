import { useEffect, useRef } from 'react';

const ROOM_ABOVE = 16;

/** Stands above the steps, and brings them into view whenever the task could not be closed because of them. */
export function StepsInView({ calls }: { calls: number }) {
  const mark = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const body = mark.current?.closest('[data-dialog-body]');
    if (!calls || !mark.current || !body) return;
    // Not `scrollIntoView`: while the card slides in, that would scroll the page sideways.
    body.scrollTop += mark.current.getBoundingClientRect().top - body.getBoundingClientRect().top - ROOM_ABOVE;
  }, [calls]);
  return <div ref={mark} />;
}
