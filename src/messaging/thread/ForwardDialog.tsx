/*
 * Lets the user pick one chat and sends copies of the chosen messages there. The sheet holds a
 * chooser that loads direct and team chats as one list of targets, filters it by the typed text
 * and shows what is left in two sections. A tap runs the send through `useAction` under the
 * conversation's id, which puts the spinner on that row, while `isBusy` disables the rows of both
 * sections. The ids of the copies live as long as the chooser stays mounted.
 */
import Users from 'lucide-react/icons/users';
import { type ReactNode, useState } from 'react';
import { tx } from '../../core/i18n/translate.ts';
import { useLoader } from '../../core/live/useLoader.ts';
import { newUuid } from '../../core/records/ids.ts';
import { useWorkspace } from '../../core/workspace/workspaceContext.ts';
import { Avatar } from '../../ui/avatar/Avatar.tsx';
import { InlineLoader } from '../../ui/controls/Loader.tsx';
import { MenuRow } from '../../ui/controls/MenuRow.tsx';
import { SearchField } from '../../ui/controls/SearchField.tsx';
import { useAction } from '../../ui/controls/useAction.ts';
import { SheetDialog } from '../../ui/dialogs/SheetDialog.tsx';
import { ListState } from '../../ui/layout/ListState.tsx';
import { hapticSuccess } from '../../ui/motion/haptics.ts';
import { useToast } from '../../ui/toast/useToast.ts';
import { loadDirectChatList, loadTeamChatList } from '../data/chatLists.ts';
import { hiddenAccountLabel } from '../data/forwardFrom.ts';
import { messagePreviewText } from '../data/messagePreview.ts';
import type { ChatMessage } from '../data/messageTypes.ts';
import { loadShareBlockedUsers } from '../data/shareBlock.ts';
import { forwardMessages } from './state/forwardMessage.ts';
import { quoteText } from './state/optimisticMessage.ts';
import { useThread } from './threadContext.ts';

interface ForwardDialogProps {
  open: boolean;
  /** Oldest first. */
  messages: ChatMessage[];
  /** The user's own name. */
  authorName: string;
  onClose: () => void;
  onForwarded: () => void;
}

/**
 * `workspaceId` is null for a direct chat, and that alone decides which section a target is listed
 * under.
 */
interface Target {
  conversationId: string;
  workspaceId: string | null;
  name: string;
  face: ReactNode;
}

/**
 * The search text and the ids of the copies are state of `TargetChoice`, so they last as long as
 * the sheet keeps its content mounted.
 */
export function ForwardDialog({ open, onClose, ...choice }: ForwardDialogProps) {
  return (
    <SheetDialog open={open} onClose={onClose} title={tx('Переслать сообщение')} sheetClassName="h-120">
      <TargetChoice {...choice} />
    </SheetDialog>
  );
}

function TargetChoice({ messages, authorName, onForwarded }: Omit<ForwardDialogProps, 'open' | 'onClose'>) {
  const { userId } = useThread().thread;
  const toast = useToast();
  const { run, isBusy, busyKeys } = useAction();
  const [query, setQuery] = useState('');
  // The oldest message alone feeds the preview and the check for a hidden author. There must be at
  // least one: its `id` is read during the first render.
  const [message] = messages;
  const list = useForwardTargets(userId, message);
  const { data } = list;
  const copyIdOf = useCopyIds();
  // Until the lists arrive this is empty, so `isEmpty` below is true during loading too; the
  // loader itself is handed over beside it.
  const targets = data?.targets ?? [];
  // Just the name is searched, without regard to case or outer spaces: « мая » finds «Маяк». An
  // empty query keeps the whole list, since every string includes the empty one.
  const found = targets.filter(({ name }) => name.toLowerCase().includes(query.trim().toLowerCase()));

  // If sending rejects, the lines after `await` are skipped: no success toast, and `onForwarded`
  // is not called, so the user can tap again.
  const forward = async ({ conversationId, workspaceId, name }: Target) => {
    const address = { conversationId, workspaceId, authorId: userId, authorName };
    // The copy's key joins the target and the source message. Two messages sent to one chat get
    // two ids, and one message sent to two chats gets two as well. The copies carry the current
    // user as author, not the writer of the original.
    await forwardMessages(messages, ({ id }) => ({ ...address, id: copyIdOf(`${conversationId}:${id}`) }));
    hapticSuccess();
    toast.success(tx('Переслано'), tx('Сообщение отправлено в «{name}»', { name }));
    onForwarded();
  };
  const reportFailure = () => toast.error(tx('Ошибка'), tx('Не удалось переслать сообщение'));

  // Gives `false` for an empty group, which React renders as nothing, so no heading stands over an
  // empty space. The parameter hides the outer `targets`: what comes in here is already filtered.
  const section = (title: string, targets: Target[]) =>
    targets.length > 0 && (
      <section aria-label={title}>
        <h3 className="mb-1 font-semibold text-muted text-small">{title}</h3>
        {targets.map((target) => (
          <MenuRow
            key={target.conversationId}
            icon={busyKeys.has(target.conversationId) ? <InlineLoader size={32} /> : target.face}
            disabled={isBusy}
            onClick={() => run(reportFailure, () => forward(target), target.conversationId)}
            className="px-1"
          >
            {target.name}
          </MenuRow>
        ))}
      </section>
    );

  return (
    <>
      <div className="mb-3 rounded-control border-accent border-l-3 bg-accent/9 px-3 py-2 text-small">
        <p className="truncate font-semibold text-accent-text">
          {tx('От: {name}', {
            name: data?.isAuthorHidden ? hiddenAccountLabel() : message.author_name || tx('Участник'),
          })}
        </p>
        <p className="wrap-anywhere line-clamp-2">
          {messagePreviewText({ text: quoteText(message, tx('Видео-сообщение (кружок)')) })}
        </p>
        {messages.length > 1 && <p className="text-muted">{tx('и ещё {n}', { n: messages.length - 1 })}</p>}
      </div>
      <SearchField
        compact
        allTabs={false}
        value={query}
        onChange={setQuery}
        placeholder={tx('Поиск чата или контакта...')}
      />
      <div className="mt-3 flex flex-col gap-3">
        <ListState
          list={list}
          isEmpty={found.length === 0}
          empty={<p className="py-10 text-center text-muted">{tx('Чаты не найдены')}</p>}
        >
          {section(
            tx('Личные диалоги'),
            found.filter(({ workspaceId }) => !workspaceId),
          )}
          {section(
            tx('Команды и воркспейсы'),
            found.filter(({ workspaceId }) => workspaceId),
          )}
        </ListState>
      </div>
    </>
  );
}

/** A second try after a lost answer uses the ids of the first again, and so sends no second copies. */
function useCopyIds(): (copy: string) => string {
  // The initialiser makes one map on the first render and later renders get the same one. Filling
  // it does not render anything, and need not, as no id is shown.
  const [ids] = useState(() => new Map<string, string>());
  return (copy) => {
    // The first request for `c1:m1` stores a new id; each later one in the same chooser returns
    // that id unchanged.
    if (!ids.has(copy)) ids.set(copy, newUuid());
    return ids.get(copy)!;
  };
}

function useForwardTargets(userId: string, message: ChatMessage) {
  const { workspaces } = useWorkspace();
  // Serves twice: the keys say which workspaces' team chats to load, the values name the rows,
  // since a team chat is shown under its workspace's name.
  const names = new Map(workspaces.map(({ id, name }) => [id, name]));
  const teamFace = (
    <span className="grid size-8 shrink-0 place-items-center rounded-[10px] bg-accent/12 text-accent-text">
      <Users size={16} aria-hidden />
    </span>
  );

  // The first message is part of the key because the answer about its author is stored with the
  // targets.
  return useLoader({
    key: `forward-targets:${message.id}`,
    async read() {
      // The three loads run side by side. If one of them rejects, the whole read does, so a list
      // with half of the chats is never returned.
      const [direct, teams, blocked] = await Promise.all([
        loadDirectChatList(userId),
        loadTeamChatList([...names.keys()], userId),
        loadShareBlockedUsers([message.author_id]),
      ]);
      // Direct chats come first, then team chats. A workspace without a name in the map gives an
      // empty string, so that the filter can still call `toLowerCase` on it.
      const targets: Target[] = [
        ...direct.map(({ conversationId, name, avatarUrl }) => ({
          conversationId,
          workspaceId: null,
          name,
          face: (
            <span aria-hidden>
              <Avatar name={name} url={avatarUrl} />
            </span>
          ),
        })),
        ...teams.map(({ conversationId, workspaceId }) => ({
          conversationId,
          workspaceId,
          name: names.get(workspaceId) ?? '',
          face: teamFace,
        })),
      ];
      // One author was asked about, so any entry in the answer means this one is hidden, and the
      // preview shows the label for hidden accounts instead of the name.
      return { targets, isAuthorHidden: blocked.size > 0 };
    },
  });
}
