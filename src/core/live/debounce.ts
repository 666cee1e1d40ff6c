export interface Debounced {
  (): void;
  /** Drops the run that is still to come. */
  cancel: () => void;
}

/** Gives a function that runs the work once, as soon as nobody has called it for that long. */
export function debounce(work: () => unknown, pauseMs: number): Debounced {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const cancel = () => clearTimeout(timer);
  const schedule = () => {
    cancel();
    timer = setTimeout(work, pauseMs);
  };
  return Object.assign(schedule, { cancel });
}
