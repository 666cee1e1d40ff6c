import { readSettings } from './backend/settings.ts';

export const APP_NAME = 'Duroz';
export const APP_MAKER = 'Vezediriz';

/** The web build's version; the phone's shell reports its own. */
export const APP_VERSION = '2.0.10';
export const APP_BUILD_CODE = 60;
export const APP_VERSION_TITLE = `Duroz ${APP_VERSION}`;
export const APP_VERSION_LABEL = `Doroz ${APP_VERSION}`;

const settings = readSettings();

/** Where the application is reached from outside: printed in reports, the target of the links in our mails. */
export const APP_WEB_ORIGIN = settings.webOrigin;
export const APP_WEB_HOST = APP_WEB_ORIGIN.replace(/^https?:\/\//, '');

/** Both are empty where the deployment has no mailbox for support. */
export const SUPPORT_ADDRESS = settings.supportEmail;
export const SUPPORT_MAIL_LINK = SUPPORT_ADDRESS && `mailto:${SUPPORT_ADDRESS}`;

/**
 * Keys of team chats are derived from it. Every client of a deployment needs the same value, and an installation keeps
 * the one its conversations were written with.
 */
export const CHAT_KEY_MATERIAL = settings.chatKeyMaterial;
