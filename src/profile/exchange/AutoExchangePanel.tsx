/*
 * Manages the exchange connections of one workspace: lists them, checks and saves new ones, and
 * runs actions on those that exist. Each request runs through the same flight, whose isBusy
 * disables the whole fieldset and which OutcomeLines is given to show. The list is not edited
 * locally; a save or an action is followed by fetching it again.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { CollapsibleSection } from '../../ui/layout/CollapsibleSection.tsx';
import { ListSurface } from '../../ui/layout/ListSurface.tsx';
import { CARD_TITLE_CLASS } from '../../ui/layout/surfaceClasses.ts';
import { Hint } from '../ProfileCard.tsx';
import { ConnectionForm } from './ConnectionForm.tsx';
import { ExchangeConnectionCard } from './ExchangeConnectionCard.tsx';
import { OutcomeLines } from './OutcomeLines.tsx';
import { type ConnectionAction, callTeamIntegrations, type ExchangeConnection } from './teamIntegrations.ts';
import { useSingleFlight } from './useSingleFlight.ts';

/** Mounted anew for each workspace, so no answer arrives for another one. */
export function AutoExchangePanel({ workspaceId }: { workspaceId: string }) {
  const { tx } = useLanguage();
  const flight = useSingleFlight(tx('Ошибка обмена'));
  const [connections, setConnections] = useState<ExchangeConnection[]>([]);

  // Gives flight.run no text, unlike verify and save, whose jobs return a message. An answer
  // without connections empties the list.
  async function reload(): Promise<undefined> {
    setConnections((await callTeamIntegrations(workspaceId, 'list')).connections ?? []);
  }

  // Stores nothing and so does not reload. The message is returned only if the call did not
  // reject.
  const verify = (form: object) =>
    flight.run(async () => {
      await callTeamIntegrations(workspaceId, 'verify', form);
      return tx('Доступ проверен. Можно сохранить подключение.');
    });

  const save = (form: object, whenSaved: () => void) =>
    flight.run(async () => {
      await callTeamIntegrations(workspaceId, 'save', form);
      // Resets fields of the form, so it has to wait until the save has gone through: a refused
      // save keeps what was typed. It runs before the reload, so a list that fails to load does
      // not leave the saved token in the form.
      whenSaved();
      await reload();
      return tx('Подключение сохранено на паузе. Проверьте направление и включите обмен.');
    });

  // The action's name is itself the command sent, with the connection's id as its data. A rejected
  // call skips the reload, and the list stays as it was last fetched.
  const act = (id: string, action: ConnectionAction) =>
    flight.run(() => callTeamIntegrations(workspaceId, action, { id }).then(reload));

  // An effect event reads the current flight and reload without being a dependency, so the effect
  // below can keep its empty list and load on mount instead of after each render.
  const loadFirst = useEffectEvent(() => flight.run(reload));
  useEffect(() => loadFirst(), []);

  return (
    <fieldset disabled={flight.isBusy} className="flex min-w-0 flex-col gap-3">
      <div>
        <h4 className={CARD_TITLE_CLASS}>{tx('Автоматический обмен')}</h4>
        <Hint>
          {tx(
            'Подключите API вашей системы. Выберите загрузку, выгрузку или обмен в обе стороны. Первое включение обработает все активные записи выбранного типа в команде, до 500 записей.',
          )}
        </Hint>
      </div>
      <CollapsibleSection title={tx('Добавить подключение')}>
        <ConnectionForm onVerify={verify} onSave={save} />
      </CollapsibleSection>
      <Button variant="secondary" className="whitespace-normal" onClick={() => flight.run(reload)}>
        {tx('Обновить состояние подключений')}
      </Button>
      <ListSurface>
        {connections.map((connection) => (
          <ExchangeConnectionCard
            key={connection.id}
            connection={connection}
            onAction={(action) => act(connection.id, action)}
          />
        ))}
      </ListSurface>
      <OutcomeLines flight={flight} />
    </fieldset>
  );
}
