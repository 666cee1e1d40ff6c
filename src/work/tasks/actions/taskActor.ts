/** Who acts on a task. */
export interface TaskActor {
  userId: string;
  /** As comments show it. */
  name: string;
}
