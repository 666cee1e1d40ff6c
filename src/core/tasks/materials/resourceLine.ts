/** The movements that a task can plan. */
export const RESOURCE_OPS = ['issued', 'received', 'written_off', 'transferred'] as const;
export type ResourceOp = (typeof RESOURCE_OPS)[number];

export const isResourceOp = (value: unknown): value is ResourceOp =>
  (RESOURCE_OPS as readonly unknown[]).includes(value);

/** One planned movement of a task. */
export interface ResourceLine {
  qty: number;
  /** The item as the task names it. */
  assetName: string;
  assetId: string | null;
  op: ResourceOp;
  source: string;
  target: string;
  reason: string;
}
