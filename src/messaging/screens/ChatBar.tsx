import ChevronLeft from 'lucide-react/icons/chevron-left';
import type { ReactNode } from 'react';
import { tx } from '../../core/i18n/translate.ts';
import { IconButton } from '../../ui/controls/IconButton.tsx';
import { FrameSlot } from '../../ui/layout/FrameSlot.tsx';

interface ChatBarProps {
  name: string;
  onBack: () => void;
  /** Whose chat it is. */
  children: ReactNode;
  tools: ReactNode;
}

/** What an open chat puts into the frame's bar. */
export function ChatBar({ name, onBack, children, tools }: ChatBarProps) {
  return (
    <FrameSlot name="bar">
      <div className="flex min-w-0 flex-1 items-center">
        {/* On a phone the frame's own heading is hidden with its tools. */}
        <h1 className="sr-only lg:hidden">{name}</h1>
        <IconButton label={tx('К списку чатов')} onClick={onBack} className="-ml-2 mr-0.5">
          <ChevronLeft size={22} aria-hidden />
        </IconButton>
        {/* On the narrowest phones the name needs the room of the picture. */}
        <div className="flex min-w-0 flex-1 items-center max-[20rem]:*:not-last:hidden">{children}</div>
        {tools}
      </div>
    </FrameSlot>
  );
}

interface ChatTitleProps {
  name: string;
  status: string;
  isOnline?: boolean;
}

export function ChatTitle({ name, status, isOnline = false }: ChatTitleProps) {
  return (
    <span className="ml-2.5 min-w-0 text-left">
      <span className="block truncate font-semibold leading-tight">{name}</span>
      <span className={`block truncate text-small leading-tight ${isOnline ? 'text-success' : 'text-muted'}`}>
        {status}
      </span>
    </span>
  );
}
