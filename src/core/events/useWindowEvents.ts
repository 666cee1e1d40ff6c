import { useEffect, useEffectEvent } from 'react';
import { onWindowEvent, type WindowEventName, type WindowEvents } from './windowEvents.ts';

type Handlers = { readonly [Name in WindowEventName]?: (detail: WindowEvents[Name]) => void };

/** Listens while the component is mounted; each handler gets its event's detail and sees the latest render. */
export function useWindowEvents(handlers: Handlers): void {
  const hear = useEffectEvent((name: WindowEventName, detail: unknown) => handlers[name]?.(detail as never));
  const names = Object.keys(handlers).join(' ');

  useEffect(() => {
    const stops = (names.split(' ') as WindowEventName[]).map((name) =>
      onWindowEvent(name, (detail) => hear(name, detail)),
    );
    return () => {
      for (const stop of stops) stop();
    };
  }, [names]);
}
