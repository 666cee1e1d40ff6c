/** Who acts on a task, and where. */
export interface TaskActor {
  userId: string;
  /** As comments show him. */
  name: string;
  canEdit: boolean;
  workspaceId: string;
  /** The owner of the space. */
  hostId: string;
}
