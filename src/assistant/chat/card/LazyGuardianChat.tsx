import { lazyPart } from '../../../ui/layout/lazyPart.tsx';

/** The chat, its composer and its recorder load when a task card first shows them. */
export const LazyGuardianChat = lazyPart(async () => ({ default: (await import('./GuardianChat.tsx')).GuardianChat }));
