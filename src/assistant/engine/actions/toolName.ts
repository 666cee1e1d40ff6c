import type { ActionPayload } from '../orchestrator/requestTypes.ts';
import { specOf } from './table/actions.ts';
import { TOOLS_BY_NAME, type ToolSpec } from './toolCatalog.ts';

/** The catalogue's name of an action; null for types that the catalogue does not carry. */
export function toolNameForAction(type: string, payload: ActionPayload = {}): string | null {
  const tool = specOf(type)?.tool ?? null;
  return typeof tool === 'function' ? tool(payload) : tool;
}

export function toolSpecForAction(type: string, payload?: ActionPayload): ToolSpec | null {
  return TOOLS_BY_NAME.get(toolNameForAction(type, payload) ?? '') ?? null;
}
