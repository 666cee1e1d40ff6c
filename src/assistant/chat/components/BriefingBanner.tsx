import { useState } from 'react';
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { tabValues } from '../../../core/storage/storedValues.ts';
import type { TeamBriefing } from '../../../core/tasks/briefing.ts';
import { Logo } from '../../../ui/controls/Logo.tsx';
import { CloseButton } from '../../../ui/dialogs/CloseButton.tsx';

const DISMISSED_KEY = 'doroz_briefing_dismissed';

interface BriefingBannerProps {
  briefing: TeamBriefing | null;
  /** Gets the question that the briefing suggests. */
  onOpen: (prompt: string) => void;
}

/** What is late or unanswered in the current workspace. */
export function BriefingBanner({ briefing, onOpen }: BriefingBannerProps) {
  const { tx } = useLanguage();
  const [isDismissed, setIsDismissed] = useState(() => tabValues.read(DISMISSED_KEY) === '1');
  if (isDismissed || !briefing || briefing.overdue + briefing.silent === 0) return null;

  const dismiss = () => {
    tabValues.write(DISMISSED_KEY, '1');
    setIsDismissed(true);
  };
  return (
    <div data-tour-hide-welcome className="roomy-only relative px-3 pt-2">
      <div className="mx-auto max-w-180 overflow-hidden rounded-control bg-card">
        <div className="flex items-center rounded-control border border-warning/25 bg-warning/8">
          <button
            type="button"
            onClick={() => onOpen(briefing.prompt)}
            className="flex min-h-11 min-w-0 flex-1 items-center gap-2.5 py-1 pl-2.5 text-left font-medium text-small text-warning"
          >
            <Logo size={22} shape="circle" alt="" />
            <span className="line-clamp-2">{briefing.line}</span>
          </button>
          <CloseButton label={tx('Скрыть до перезапуска')} onClick={dismiss} className="hover:bg-transparent" />
        </div>
      </div>
    </div>
  );
}
