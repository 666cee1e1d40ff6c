/*
 * Edits how a person is presented: by registered name or nickname, with a preview and the photo
 * controls. Text choices are a draft in the form passed in and reach the backend only on saving.
 * Photo changes go through the shared uploads and take effect on their own, so cancelling the form
 * doesn't take them back. Either kind of work in progress locks the whole dialog.
 */
import { useAuth } from '../../core/auth/authContext.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { NICKNAME_MAX, personDisplayName } from '../../core/people/names.ts';
import { AVATAR_TYPES, AvatarButton } from '../../ui/avatar/AvatarButton.tsx';
import { Button } from '../../ui/controls/Button.tsx';
import { ErrorLine } from '../../ui/controls/ErrorLine.tsx';
import { FieldLabel } from '../../ui/controls/FieldLabel.tsx';
import { Segments } from '../../ui/controls/Segments.tsx';
import { TextInput } from '../../ui/controls/TextInput.tsx';
import { FormButtons } from '../../ui/dialogs/FormButtons.tsx';
import { SheetDialog } from '../../ui/dialogs/SheetDialog.tsx';
import { FilePicker } from '../../ui/files/FilePicker.tsx';
import { Hint } from '../ProfileCard.tsx';
import type { AvatarUploads } from './useAvatarUploads.tsx';
import type { NicknameForm } from './useNickname.ts';

/**
 * Both objects come from hooks called higher up, so the dialog holds no state of its own; the
 * preview takes the same pair.
 */
interface ProfileEditDialogProps {
  form: NicknameForm;
  photos: AvatarUploads;
}

export function ProfileEditDialog({ form, photos }: ProfileEditDialogProps) {
  const { tx } = useLanguage();
  const { profile } = useAuth();
  // These are the unsaved values. Switching to the registered name hides the nickname input but
  // keeps the typed text, because a change merges into the draft.
  const { nickname, use_nickname } = form.fields;
  // A photo upload blocks saving and closing too, although it belongs to another action.
  const isBusy = form.isBusy || photos.isOwnBusy;
  // The sheet steps aside while the crop dialog exists. `form.isOpen` stays true meanwhile, so the
  // sheet returns with its draft once cropping is done or cancelled. A close request during work
  // is ignored, as `isBusy ||` stops before `form.close()`.
  return (
    <SheetDialog
      open={form.isOpen && !photos.cropDialog}
      title={tx('Редактировать профиль')}
      onClose={() => isBusy || form.close()}
      onSubmit={form.save}
      canSubmit={form.canSave && !isBusy}
      footer={
        <FormButtons
          label={tx('Сохранить')}
          busy={isBusy}
          canSubmit={form.canSave}
          isChanged={form.isChanged}
          onSubmit={form.save}
          onCancel={form.close}
        />
      }
    >
      <fieldset disabled={isBusy} className="flex min-w-0 flex-col gap-4">
        <ProfilePreview form={form} photos={photos} />
        <div>
          <FieldLabel>{tx('Как представляться')}</FieldLabel>
          <Segments
            tall
            label={tx('Как представляться')}
            value={use_nickname ? 'nickname' : 'name'}
            options={[
              { value: 'name', label: tx('Моё имя') },
              { value: 'nickname', label: tx('Никнейм') },
            ]}
            onChange={(choice) => form.change({ use_nickname: choice === 'nickname' })}
          />
        </div>
        {use_nickname ? (
          <div>
            <div className="flex justify-between">
              <FieldLabel htmlFor="profile-nickname">{tx('Ваш никнейм')}</FieldLabel>
              <Hint>
                {nickname.length}/{NICKNAME_MAX}
              </Hint>
            </div>
            <TextInput
              id="profile-nickname"
              name="nickname"
              autoComplete="nickname"
              maxLength={NICKNAME_MAX}
              placeholder={tx('Как к вам обращаться')}
              value={nickname}
              onChange={(typed) => form.change({ nickname: typed })}
              className="mb-1"
            />
            <Hint>{tx('Можно использовать имя, псевдоним или название команды.')}</Hint>
          </div>
        ) : (
          <div>
            <FieldLabel>{tx('Имя при регистрации')}</FieldLabel>
            <p className="font-semibold wrap-anywhere">{profile?.full_name || '—'}</p>
            <Hint>{tx('Хотите представляться иначе? Выберите никнейм.')}</Hint>
          </div>
        )}
        <ErrorLine text={form.error} />
      </fieldset>
    </SheetDialog>
  );
}

/**
 * Shows the draft as others would see it, before anything is saved. The picture is the exception:
 * it comes from the profile itself, since photos aren't part of the draft.
 */
function ProfilePreview({ form: { fields }, photos }: ProfileEditDialogProps) {
  const { tx } = useLanguage();
  const { profile } = useAuth();
  // Also decides the controls: with a picture the button offers to change it and a removal button
  // appears; without one it only offers to add.
  const url = profile?.avatar_url;
  // True for a nickname of spaces alone as well, so the preview prompts for one instead of falling
  // back to another name.
  const lacksNickname = fields.use_nickname && !fields.nickname.trim();
  // The draft is spread last so that it overrides the saved nickname and choice, while the other
  // profile fields remain.
  const name = lacksNickname ? tx('Ваш никнейм') : personDisplayName({ ...profile, ...fields }, tx('Профиль'));
  return (
    <section aria-label={tx('Предпросмотр профиля')} className="flex items-center gap-4">
      <AvatarButton of={{ name, avatar_url: url }} size={80} busy={photos.isOwnBusy} onPick={photos.crop} />
      <div className="min-w-0">
        <Hint>{tx('В чатах и общих пространствах')}</Hint>
        <p aria-live="polite" className="font-semibold text-title wrap-anywhere">
          {name}
        </p>
        <div className="-ml-2 flex flex-wrap">
          <FilePicker accept={AVATAR_TYPES} onFiles={([file]) => photos.crop(file)}>
            {(open) => (
              <Button variant="ghost" size="sm" onClick={open} className="px-2 text-accent-text">
                {tx(url ? 'Изменить фото' : 'Добавить фото')}
              </Button>
            )}
          </FilePicker>
          {url && (
            <Button variant="dangerText" size="sm" onClick={photos.removeOwn} className="px-2">
              {tx('Убрать фото')}
            </Button>
          )}
        </div>
      </div>
    </section>
  );
}
