import type { ModelService } from '../_shared/modelServices.ts';

const REMEMBERED = 20;
const FORGIVEN = 1;

/** Which of their last answers had to go back. It begins anew with the server. */
const records = new Map<string, boolean[]>();

const nameOf = ({ address, model }: ModelService): string => `${address} ${model}`;

export function noteAnswer(service: ModelService, wentBack: boolean): void {
  const known = records.get(nameOf(service)) ?? [];
  records.set(nameOf(service), [...known, wentBack].slice(-REMEMBERED));
}

/** Whoever is often wrong is wrong now and then where nobody notices: its writes are shown first. */
export const isOftenWrong = (service: ModelService): boolean =>
  (records.get(nameOf(service)) ?? []).filter(Boolean).length > FORGIVEN;
