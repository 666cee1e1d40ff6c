import { useState } from 'react';
import { useAuth } from '../../core/auth/authContext.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { useWorkspace } from '../../core/workspace/workspaceContext.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { SupportDialog } from '../support/SupportDialog.tsx';
import { ExchangeSection } from './ExchangeSection.tsx';
import { IntroCard } from './IntroCard.tsx';

/** The ways to bring data in: a template, an exchange with another system, or the help of support. */
export function IntegrationsSection({ onOpenTemplates }: { onOpenTemplates: () => void }) {
  const { tx } = useLanguage();
  const { user } = useAuth();
  const { workspaces, currentWorkspaceId } = useWorkspace();
  const [chosenId, setChosenId] = useState<string>();
  const [isAskingSupport, setIsAskingSupport] = useState(false);
  const teams = workspaces.filter(
    ({ type, purpose, owner_id }) => type === 'team' && purpose !== 'family' && owner_id === user?.id,
  );
  const team = teams.find(({ id }) => id === (chosenId ?? currentWorkspaceId)) ?? teams.at(0);

  return (
    <div className="flex flex-col gap-4">
      <IntroCard
        title={tx('Шаблоны Dudov')}
        text={tx('Начните с готового набора категорий и позиций, затем настройте его под свои дела.')}
      >
        <Button size="sm" variant="secondary" onClick={onOpenTemplates}>
          {tx('Открыть шаблоны')}
        </Button>
      </IntroCard>
      <ExchangeSection teams={teams} teamId={team?.id} onChoose={setChosenId} />
      <IntroCard
        title={tx('Переезжаете из другого приложения?')}
        text={tx(
          'Не начинайте с пустого листа. Расскажите поддержке, откуда и какие данные хотите перенести — поможем подобрать способ переноса в Dirud.',
        )}
      >
        <Button size="sm" variant="secondary" onClick={() => setIsAskingSupport(true)}>
          {tx('Обсудить перенос данных')}
        </Button>
      </IntroCard>
      <SupportDialog
        open={isAskingSupport}
        onClose={() => setIsAskingSupport(false)}
        initialTopic="migration"
        workspaceId={team?.id}
      />
    </div>
  );
}
