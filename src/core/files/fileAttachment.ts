/** A file as messages and comments keep it. */
export interface FileAttachment {
  url: string;
  name: string;
  type: string;
  size?: number;
  text?: string;
}
