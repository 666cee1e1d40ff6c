import { useEffect, useEffectEvent } from 'react';

type Handlers = Readonly<Record<string, (detail: never) => void>>;

/** Hears window events by name; each handler gets the event's detail and sees the latest state. */
export function useWindowEvents(handlers: Handlers): void {
  const hear = useEffectEvent((event: Event) => handlers[event.type]?.((event as CustomEvent).detail as never));
  const names = Object.keys(handlers).join(' ');

  useEffect(() => {
    const listening = new AbortController();
    for (const name of names.split(' ')) {
      window.addEventListener(name, (event) => hear(event), { signal: listening.signal });
    }
    return () => listening.abort();
  }, [names]);
}
