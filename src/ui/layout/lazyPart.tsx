import { type ComponentType, type FunctionComponent, lazy } from 'react';
import { keepLoading } from '../../core/errors/keepLoading.ts';
import { messageOf } from '../../core/errors/moduleLoadFailure.ts';

/** The server answers, but doesn't give the files of a part. */
export class MissingPart extends Error {
  constructor(
    failure: unknown,
    /** The part has come after all, and can be mounted. */
    readonly arrival: Promise<void>,
  ) {
    super(messageOf(failure));
  }
}

/**
 * A part of the application that loads when it is first shown. Without a network it waits. One that can't be had fails
 * with `MissingPart`, so that the error boundary around it can show it as soon as it has come.
 */
export function lazyPart<Props extends object>(
  load: () => Promise<{ default: ComponentType<Props> }>,
): FunctionComponent<Props> {
  let Part = lazy(
    () =>
      new Promise<{ default: ComponentType<Props> }>((resolve, reject) => {
        const loading = keepLoading(load, (failure) => {
          // React remembers a failed load for ever.
          const arrival = loading.then((loaded) => {
            Part = lazy(async () => loaded);
          });
          reject(new MissingPart(failure, arrival));
        });
        loading.then(resolve, reject);
      }),
  );
  // biome-ignore lint/correctness/noComponentHookFactories: called once for each part, when its module loads.
  return function LazyPart(props: Props) {
    return <Part {...props} />;
  };
}
