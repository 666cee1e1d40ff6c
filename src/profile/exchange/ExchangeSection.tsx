/*
 * Wraps the automatic and the CSV exchange in one collapsible profile card with a team selector
 * above them. Whether the card is open is held here, but the selected team belongs to the parent,
 * which receives a new choice through onChoose and returns it as teamId.
 */
import { useState } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { Field } from '../../ui/controls/Field.tsx';
import { Select } from '../../ui/controls/Select.tsx';
import { ProfileCard } from '../ProfileCard.tsx';
import { AutoExchangePanel } from './AutoExchangePanel.tsx';
import { CsvExchangePanel } from './CsvExchangePanel.tsx';

interface ExchangeSectionProps {
  teams: readonly { id: string; name: string }[];
  /**
   * Undefined means there is no team to exchange for; the card then shows a note about the team
   * owner instead of the open button.
   */
  teamId: string | undefined;
  onChoose: (teamId: string) => void;
}

export function ExchangeSection({ teams, teamId, onChoose }: ExchangeSectionProps) {
  const { tx } = useLanguage();
  // Collapsing unmounts both panels, so whatever state they hold locally is lost, not just hidden.
  const [isOpen, setIsOpen] = useState(false);
  // The keys contain the team id so that choosing another team remounts both panels. The prefixes
  // "auto:" and "csv:" keep the two sibling keys different for the same team.
  return (
    <ProfileCard
      id="profile-integrations"
      title={tx('1С и Битрикс24')}
      text={tx('Обмен данными команды через API и CSV. Загрузка, выгрузка и синхронизация в обе стороны.')}
    >
      {teamId ? (
        <Button
          size="sm"
          variant="secondary"
          className="self-start"
          aria-expanded={isOpen}
          onClick={() => setIsOpen(!isOpen)}
        >
          {tx(isOpen ? 'Свернуть' : 'Открыть обмен')}
        </Button>
      ) : (
        <p className="text-small">{tx('Обмен настраивает владелец команды.')}</p>
      )}
      {teamId && isOpen && (
        <div className="flex flex-col gap-4">
          <Field label={tx('Команда')}>
            {(id) => (
              <Select
                id={id}
                value={teamId}
                options={teams.map((team) => ({ value: team.id, label: team.name }))}
                onChange={onChoose}
              />
            )}
          </Field>
          <AutoExchangePanel key={`auto:${teamId}`} workspaceId={teamId} />
          <hr className="border-border" />
          <CsvExchangePanel key={`csv:${teamId}`} workspaceId={teamId} />
        </div>
      )}
    </ProfileCard>
  );
}
