/*
 * Picks the adapter by provider: 1c gets oneC, and bitrix24, the only other value, gets bitrix.
 */
import type { Reach } from '../outsideFetch.ts';
import { bitrix } from './bitrix.ts';
import { oneC } from './oneC.ts';
import type { Access, OtherSystem } from './otherSystem.ts';

export const connectTo = (access: Access, reach?: Reach): OtherSystem =>
  access.provider === '1c' ? oneC(access, reach) : bitrix(access, reach);
