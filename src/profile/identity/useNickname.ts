/*
 * Runs the nickname form from opening to storing. The draft in `fields` is compared with the saved
 * profile to tell whether there is anything to save. Saving writes the profile row first; only
 * then come the copy in the auth data, the toast and the closing.
 */
import { useState } from 'react';
import { supabase } from '../../core/backend/client.ts';
import { describeError } from '../../core/errors/describeError.ts';
import { tx } from '../../core/i18n/translate.ts';
import { NICKNAME_MAX } from '../../core/people/names.ts';
import { useFormAction } from '../../ui/controls/useFormAction.ts';
import { useToast } from '../../ui/toast/useToast.ts';
import { useOwnProfile } from './useOwnProfile.ts';

export type NicknameForm = ReturnType<typeof useNickname>;

/** The form of the nickname, and whether others see it in place of the name. */
export function useNickname() {
  const toast = useToast();
  const { profile, store } = useOwnProfile();
  const saved = { nickname: profile?.nickname?.trim() ?? '', use_nickname: Boolean(profile?.use_nickname) };
  const [isOpen, setIsOpen] = useState(false);
  // `saved` counts here only on the first render, which is why `open` loads it again.
  const [fields, setFields] = useState(saved);
  // Comparison and storage use this trimmed form: adding a space after "Ann" is no change.
  const nickname = fields.nickname.trim().slice(0, NICKNAME_MAX);
  const isChanged = nickname !== saved.nickname || fields.use_nickname !== saved.use_nickname;

  const { isBusy, error, setError, submit } = useFormAction((failure) => {
    toast.error(tx('Не удалось сохранить никнейм'), describeError(failure));
    return describeError(failure);
  });

  function change(changes: Partial<typeof saved>) {
    setFields({ ...fields, ...changes });
    setError('');
  }

  return {
    isOpen,
    isBusy,
    error,
    fields,
    isChanged,
    canSave: isChanged && Boolean(nickname || !fields.use_nickname),
    change,
    open() {
      change(saved);
      setIsOpen(true);
    },
    close: () => setIsOpen(false),
    save: () =>
      submit(async () => {
        // A blank nickname is stored as null, which `canSave` permits only while the registered
        // name is in use.
        const settings = { nickname: nickname || null, use_nickname: fields.use_nickname };
        await store(settings);
        // A copy for a start without the profile's row; the row is what counts.
        void supabase.auth.updateUser({ data: settings });
        toast.success(tx('Никнейм сохранён'));
        setIsOpen(false);
      }),
  };
}
