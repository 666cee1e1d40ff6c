/*
 * Serves the team-integrations handler through Deno, without a custom reach.
 */
import { handle } from './handler.ts';

Deno.serve(handle);
