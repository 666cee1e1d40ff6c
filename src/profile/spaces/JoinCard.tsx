/*
 * Lets the user apply to a space by its code and lists what they have applied to or joined.
 * Pending applications come from the cabinet's memberships, joined spaces from the workspace list.
 * Sending an application reloads the cabinet, which makes the new pending line appear below the
 * form.
 */
import { type SubmitEvent, useState } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { applyToTeam } from '../../core/workspace/membership.ts';
import { useWorkspace } from '../../core/workspace/workspaceContext.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { ErrorLine } from '../../ui/controls/ErrorLine.tsx';
import { InlineLoader } from '../../ui/controls/Loader.tsx';
import { useFormAction } from '../../ui/controls/useFormAction.ts';
import { useToast } from '../../ui/toast/useToast.ts';
import type { AvatarUploads } from '../identity/useAvatarUploads.tsx';
import { ProfileCard } from '../ProfileCard.tsx';
import type { Ask } from '../useQuestion.tsx';
import { CodeInput } from './CodeInput.tsx';
import { JoinedSpaceRow } from './JoinedSpaceRow.tsx';
import { describeApplyRefusal } from './refusalTexts.ts';
import type { Cabinet } from './useCabinet.ts';

export function JoinCard({ cabinet, photos, ask }: { cabinet: Cabinet; photos: AvatarUploads; ask: Ask }) {
  const { tx } = useLanguage();
  const toast = useToast();
  const { workspaces } = useWorkspace();
  const { isBusy, error, submit } = useFormAction(describeApplyRefusal);
  const [code, setCode] = useState('');
  // These are the user's own applications, unlike ApplicationsList, which shows other people's
  // applications to a space.
  const applications = cabinet.memberships.filter(({ status }) => status === 'applied');
  // Spaces the user owns are left out. With one personal space, one owned team and one team of
  // somebody else, just the last gets a row.
  const joined = workspaces.filter(({ type, owner_id }) => type === 'team' && owner_id !== cabinet.userId);

  function apply(event: SubmitEvent) {
    // Without this the browser would submit the form itself and reload the page.
    event.preventDefault();
    void submit(async () => {
      await applyToTeam(code);
      // Reached after the server has accepted the code; a refused code stays in the field beside
      // its error.
      setCode('');
      toast.success(tx('Заявка отправлена'), tx('Владелец или редактор пространства увидит заявку в профиле.'));
      await cabinet.reload();
    });
  }

  return (
    <ProfileCard title={tx('Присоединиться к пространству')} text={tx('Введите код, который вам дал владелец.')}>
      <form onSubmit={apply} className="flex flex-col gap-2 sm:flex-row">
        <CodeInput placeholder={tx('Код пространства')} value={code} onChange={setCode} />
        <Button type="submit" variant="secondary" aria-label={tx('Подать заявку')} disabled={isBusy || !code.trim()}>
          {isBusy ? <InlineLoader size={18} /> : tx('Подать заявку')}
        </Button>
      </form>
      <ErrorLine text={error} />
      {applications.map(({ id, workspace_id }) => {
        // The name of a space may be unknown while the application is pending, so the text below
        // has a variant without it.
        const name = cabinet.spaceNames[workspace_id];
        return (
          <p key={id} className="text-small text-warning wrap-anywhere">
            {name ? tx('Заявка в «{name}» на рассмотрении', { name }) : tx('Заявка отправлена владельцу пространства')}
          </p>
        );
      })}
      {joined.map((space) => (
        <JoinedSpaceRow key={space.id} space={space} cabinet={cabinet} photos={photos} ask={ask} />
      ))}
    </ProfileCard>
  );
}
