/*
 * Takes a picked picture through cropping to storage, then refreshes what the app shows. The
 * pending file and its optional space sit in `job`, and their presence is what produces the crop
 * dialog. The caller has to render the returned `cropDialog`, or a picked file goes nowhere.
 */
import { useState } from 'react';
import { useAuth } from '../../core/auth/authContext.ts';
import { tx } from '../../core/i18n/translate.ts';
import { removeUserAvatar, uploadUserAvatar, uploadWorkspaceAvatar } from '../../core/people/avatars.ts';
import { useWorkspace } from '../../core/workspace/workspaceContext.ts';
import { AvatarCropDialog } from '../../ui/avatar/AvatarCropDialog.tsx';
import { useAction } from '../../ui/controls/useAction.ts';
import { useToast } from '../../ui/toast/useToast.ts';
import { isOnlineFor } from '../spaces/isOnlineFor.ts';

export type AvatarUploads = ReturnType<typeof useAvatarUploads>;

/** From a picked file over the crop dialog to the stored picture, of the person or of a space. */
export function useAvatarUploads() {
  const toast = useToast();
  const { profile, applyProfilePatch, refreshProfile } = useAuth();
  const { refresh } = useWorkspace();
  // Two separate actions, so work on a person's own photo doesn't mark a space as busy, or the
  // reverse.
  const own = useAction();
  const space = useAction();
  const [job, setJob] = useState<{ file: File; workspaceId?: string } | null>(null);

  // The patch shows the new picture at once; the refresh then rereads the profile. Null stands for
  // no picture.
  async function showOwn(avatar_url: string | null) {
    applyProfilePatch({ avatar_url });
    await refreshProfile();
  }

  const uploadOwn = (avatar: File) =>
    own.run(tx('Не удалось загрузить фото'), async () => {
      await showOwn(await uploadUserAvatar(profile!.id, avatar));
      toast.success(tx('Фото обновлено'));
    });

  // The upload doesn't start when `isOnlineFor` gives false. The workspace id goes in as the
  // action's key, which feeds `busySpaceIds`.
  const uploadForSpace = (workspaceId: string, avatar: File) =>
    isOnlineFor(workspaceId, toast) &&
    space.run(
      tx('Не удалось загрузить фото пространства'),
      async () => {
        await uploadWorkspaceAvatar(workspaceId, avatar);
        await refresh();
        toast.success(tx('Фото пространства обновлено'));
      },
      workspaceId,
    );

  return {
    isOwnBusy: own.isBusy,
    busySpaceIds: space.busyKeys,
    /** Without a space it is the person's own picture. */
    crop: (file: File, workspaceId?: string) => setJob({ file, workspaceId }),
    removeOwn: () =>
      own.run(tx('Не удалось убрать фото'), () =>
        removeUserAvatar(profile!.id, profile!.avatar_url).then(() => showOwn(null)),
      ),
    cropDialog: job && (
      <AvatarCropDialog
        file={job.file}
        onCancel={() => setJob(null)}
        onDone={(avatar) => {
          // Closes the dialog before uploading; `job` in this closure still holds the chosen
          // space.
          setJob(null);
          void (job.workspaceId ? uploadForSpace(job.workspaceId, avatar) : uploadOwn(avatar));
        }}
      />
    ),
  };
}
