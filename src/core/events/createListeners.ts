export interface Listeners<Detail> {
  isEmpty: () => boolean;
  tell: (detail: Detail) => void;
  /** Returns the function that stops listening, as `useSyncExternalStore` wants it. */
  subscribe: (listener: (detail: Detail) => void) => () => void;
}

/** Those who want to hear of changes in one store. Parts of the page that don't know each other take window events. */
export function createListeners<Detail = void>(): Listeners<Detail> {
  const listeners = new Set<(detail: Detail) => void>();
  return {
    isEmpty: () => listeners.size === 0,
    tell(detail) {
      for (const listener of listeners) listener(detail);
    },
    subscribe(listener) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  };
}
