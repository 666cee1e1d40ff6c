import { words } from '../../../supabase/functions/_shared/testing/modelPeer.ts';
import type { Played, Seen } from './playedModel.ts';

/** A call that stands in the text, as models write it that were not taught the protocol. */
export const written =
  (write: (seen: Seen) => string): Played =>
  (seen) =>
    words(write(seen));

export const EMPTY_TASK = {
  title: '',
  description: '',
  priority: 'normal',
  due_date: '',
  assignee_name: '',
  estimated_hours: 0,
  checklist: [],
  depends_on: [],
};
export const EMPTY_ITEM = {
  category: '',
  quantity: 0,
  unit: '',
  description: '',
  serial_number: '',
  serial_numbers: [],
  section_id: '',
  section_name: '',
};

export const titled = (title: string) => ({ title });
