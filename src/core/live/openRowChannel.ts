import { supabase } from '../backend/client.ts';

let channels = 0;

/** A channel for row changes. Each has a topic of its own: two may ask alike, and a closing one can't be joined again. */
export const openRowChannel = (name: string) => supabase.channel(`${name}#${++channels}`);
