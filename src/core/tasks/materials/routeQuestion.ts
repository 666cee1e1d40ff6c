import { checkEventRoute } from '../../warehouse/eventRoute.ts';
import type { ResourceLine } from './resourceLine.ts';

/** What a planned line still has to say about its places; null when nothing is missing. */
export const routeQuestion = ({ op, assetName, source, target, reason }: ResourceLine): string | null =>
  checkEventRoute({
    event_type: op,
    asset_name: assetName,
    source_location: source,
    target_location: target,
    note: reason,
  });
