/*
 * Gives the file service one kind of error for turning a request away, which a lookup deep below a
 * route can throw as well as the route itself. `toRefusal` in the routes lets it through
 * unchanged, and its `body` becomes the JSON that the client reads.
 */
import { NO_ROOM } from '../failure.ts';

/** An answer of the file service that is no fault of the server. The client reads `statusCode`; the status itself is 400. */
export class StorageRefusal extends Error {
  constructor(
    readonly statusCode: number,
    readonly error: string,
    message: string,
  ) {
    super(message);
  }

  /**
   * `statusCode` goes out as text: a missing file gives `statusCode: '404'`, `error: 'not_found'`
   * and `message: 'Object not found'`.
   */
  get body(): Record<string, string> {
    return { statusCode: String(this.statusCode), error: this.error, message: this.message };
  }
}

export const badRequest = (message: string) => new StorageRefusal(400, 'invalid_request', message);
export const badKey = (key: string) => new StorageRefusal(400, 'InvalidKey', `Invalid key: ${key}`);
export const noBucket = () => new StorageRefusal(404, 'Bucket not found', 'Bucket not found');
export const noObject = () => new StorageRefusal(404, 'not_found', 'Object not found');
export const duplicate = () => new StorageRefusal(409, 'Duplicate', 'The resource already exists');
export const unauthorized = (message: string) => new StorageRefusal(403, 'Unauthorized', message);
export const tooLarge = () =>
  new StorageRefusal(413, 'Payload too large', 'The object exceeded the maximum allowed size');
export const noRoom = () => new StorageRefusal(507, 'insufficient_storage', NO_ROOM);
export const wrongType = (type: string) =>
  new StorageRefusal(415, 'invalid_mime_type', `mime type ${type} is not supported`);
