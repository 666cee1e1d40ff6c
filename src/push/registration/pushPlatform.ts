export type PushPermission = 'granted' | 'denied' | 'prompt' | 'unknown';

/** The user, or the device for them, has not allowed notifications. */
export class PermissionRefused extends Error {}

/** What a browser and the phone's shell do differently. Failures are thrown, with an untranslated text for the user. */
export interface PushPlatform {
  readPermission(): Promise<PushPermission>;
  hasToken(permission: PushPermission): Promise<boolean>;
  /** Asks for the permission, registers the device and saves its tokens. */
  enable(userId: string): Promise<void>;
  /** The same without a question: does nothing where the permission is not given yet. */
  start(userId: string): Promise<void>;
  /** A token that the platform holds and that may be missing from the device's own list. */
  readHeldToken(): Promise<string | null>;
  unregister(): Promise<void>;
}
