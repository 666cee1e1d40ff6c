import { type ComponentType, createContext, type LazyExoticComponent, lazy, useContext } from 'react';

/** How often the view around has been mounted anew after a failure. */
export const LoadAttempt = createContext(0);

/**
 * A view that loads when it is first shown. React remembers a failed load for ever, so each new attempt of the boundary
 * around it begins a load of its own.
 */
export function lazyView<Props extends object>(
  load: () => Promise<{ default: ComponentType<Props> }>,
): ComponentType<Props> {
  const attempts: LazyExoticComponent<ComponentType<Props>>[] = [];
  // biome-ignore lint/correctness/noComponentHookFactories: called once for each view, when its module loads.
  return function LazyView(props: Props) {
    const attempt = useContext(LoadAttempt);
    attempts[attempt] ??= lazy(load);
    const View = attempts[attempt];
    return <View {...props} />;
  };
}
