import type { CallState } from '../../core/navigation/callContext.ts';

export interface StatsEntry {
  id: string;
  type: string;
  state?: string;
  selectedCandidatePairId?: string;
  localCandidateId?: string;
  candidateType?: string;
}

const PATHS: Record<string, CallState['path']> = { relay: 'relay', host: 'p2p', srflx: 'p2p', prflx: 'p2p' };

export const statsReportToArray = (report: RTCStatsReport): StatsEntry[] => [...report.values()];

/** A direct and a relayed pair can both have succeeded; not every browser tells which of them is in use. */
export function connectionPathFromStats(stats: StatsEntry[]): CallState['path'] {
  const entry = (id: string | undefined) => stats.find((one) => one.id === id);
  const pair =
    entry(stats.find(({ type }) => type === 'transport')?.selectedCandidatePairId) ??
    stats.find(({ type, state }) => type === 'candidate-pair' && state === 'succeeded');
  return PATHS[entry(pair?.localCandidateId)?.candidateType ?? ''] ?? null;
}
