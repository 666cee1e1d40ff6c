/** Steps in the order in which they are tried. Their names tell `npm run why` and its reader which one has answered. */
export type NamedSteps<Step> = Readonly<Record<string, Step>>;

export const wrapSteps = <Step>(wrap: (step: Step) => Step, steps: NamedSteps<Step>): NamedSteps<Step> =>
  Object.fromEntries(Object.entries(steps).map(([name, step]) => [name, wrap(step)]));
