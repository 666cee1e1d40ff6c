import { newUuid } from '../../records/ids.ts';
import { findAssets, type NamedAsset } from '../../warehouse/findAssets.ts';

/** The movements that a task can plan. */
export const RESOURCE_OPS = ['issued', 'received', 'written_off', 'transferred'] as const;
export type ResourceOp = (typeof RESOURCE_OPS)[number];

export const isResourceOp = (value: unknown): value is ResourceOp =>
  (RESOURCE_OPS as readonly unknown[]).includes(value);

/** One planned movement of a task. */
export interface ResourceLine {
  /** Stays with the line whatever is changed in it, so that the changes of two people meet there. */
  key?: string;
  qty: number;
  /** The item as the task names it. */
  assetName: string;
  assetId: string | null;
  op: ResourceOp;
  source: string;
  target: string;
  reason: string;
}

/** What two people add at once stays apart. */
export const newLineKey = (): string => `new:${newUuid()}`;
export const isNewLineKey = (key: string): boolean => key.startsWith('new:');

/** Whether a line that was guessed from a task's words is about stock at all: «3 договора» is not. */
export const namesStock = (line: Pick<ResourceLine, 'assetName'>, assets: readonly NamedAsset[]): boolean =>
  findAssets(assets, line.assetName).length > 0;

/** Read from the task's words and never confirmed: no item was picked and no place named, so it can move nothing. */
export const isGuessedLine = ({ assetId, source, target }: ResourceLine): boolean => !assetId && !source && !target;

/** The lines that saving and completing a task must care about. */
export const stockLines = (lines: readonly ResourceLine[], assets: readonly NamedAsset[]): ResourceLine[] =>
  lines.filter((line) => !isGuessedLine(line) || namesStock(line, assets));

/** Of a completed task, the lines that moved goods. */
export const movedLines = (lines: readonly ResourceLine[]): ResourceLine[] =>
  lines.filter((line) => !isGuessedLine(line));
