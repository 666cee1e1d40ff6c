import { lazy } from 'react';

/** The chat, its composer and its recorder load when a task card first shows them. */
export const LazyGuardianChat = lazy(async () => ({ default: (await import('./GuardianChat.tsx')).GuardianChat }));
