import { supabase } from '../../backend/client.ts';
import { type ClosedTask, findSolutionEvidence } from './findEvidence.ts';

/** The same for the user of this device. */
export const checkSolutionEvidence = (task: ClosedTask) => findSolutionEvidence(supabase, task);
