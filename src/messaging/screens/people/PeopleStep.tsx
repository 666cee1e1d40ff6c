import ChevronRight from 'lucide-react/icons/chevron-right';
import Copy from 'lucide-react/icons/copy';
import Users from 'lucide-react/icons/users';
import type { SubmitEvent } from 'react';
import { useAuth } from '../../../core/auth/authContext.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { navigate } from '../../../core/navigation/views.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { copyText } from '../../../ui/controls/copyText.ts';
import { Field } from '../../../ui/controls/Field.tsx';
import { IconButton } from '../../../ui/controls/IconButton.tsx';
import { TextInput } from '../../../ui/controls/TextInput.tsx';
import { TAPPABLE_CARD_CLASS } from '../../../ui/layout/surfaceClasses.ts';
import { useToast } from '../../../ui/toast/useToast.ts';
import { parseInviteCode } from '../../data/inviteCode.ts';
import { SpacePeopleList } from './SpacePeopleList.tsx';

interface PeopleStepProps {
  code: string;
  onCode: (typed: string) => void;
  onContinue: (code: string) => void;
  /** The user goes to a chat or to the settings. */
  onLeave: () => void;
}

export function PeopleStep({ code, onCode, onContinue, onLeave }: PeopleStepProps) {
  const toast = useToast();
  const ownCode = useAuth().profile?.invite_code;
  const parsed = parseInviteCode(code);

  const submit = (event: SubmitEvent) => {
    event.preventDefault();
    if (parsed) onContinue(parsed);
  };
  const openSettings = () => {
    onLeave();
    navigate({ view: 'profile', section: 'team' });
  };
  const copyOwnInviteCode = (text: string) =>
    copyText(text).then(
      () => toast.success(tx('Код скопирован'), undefined, undefined, 'tap'),
      () => toast.error(tx('Не удалось скопировать код')),
    );

  return (
    <div className="flex flex-col gap-3">
      <p className="text-muted text-small">
        {tx('Выберите участника пространства или пригласите человека по его коду.')}
      </p>
      <button type="button" onClick={openSettings} className={`${TAPPABLE_CARD_CLASS} flex items-center gap-3 p-3`}>
        <span className="grid size-10 shrink-0 place-items-center rounded-control bg-accent/12 text-accent-text">
          <Users size={20} aria-hidden />
        </span>
        <span className="min-w-0 flex-1">
          <span className="block font-semibold">{tx('Семья или команда')}</span>
          <span className="block text-muted text-small">{tx('Настроить общий чат и пригласить участников')}</span>
        </span>
        <ChevronRight size={18} aria-hidden className="shrink-0 text-muted" />
      </button>
      <form onSubmit={submit}>
        <Field label={tx('Код собеседника')}>
          {(id) => (
            <div className="flex gap-2">
              <TextInput
                id={id}
                autoFocus
                autoComplete="off"
                value={code}
                onChange={(typed) => onCode(typed.toUpperCase())}
                // A disabled button submits nothing, and Enter would seem dead.
                onKeyDown={({ key }) => key === 'Enter' && !parsed && toast.error(tx('Введите код из 6–8 символов'))}
                placeholder={tx('6–8 символов')}
              />
              <Button type="submit" disabled={!parsed}>
                {tx('Продолжить')}
              </Button>
            </div>
          )}
        </Field>
        {ownCode && (
          <p className="-mb-2 flex items-center text-muted text-small">
            {tx('Мой код')}{' '}
            <span className="ml-2 select-all font-mono font-semibold text-body text-text">{ownCode}</span>
            <IconButton
              hint
              label={tx('Скопировать мой код')}
              onClick={() => copyOwnInviteCode(ownCode)}
              className="text-accent-text"
            >
              <Copy size={16} aria-hidden />
            </IconButton>
          </p>
        )}
      </form>
      <SpacePeopleList onChosen={onLeave} />
    </div>
  );
}
