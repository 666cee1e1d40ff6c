/*
 * Shows one comment: who wrote it, its kind, when, the text and the files. The author's name
 * decides whether it is drawn as the assistant's or a person's, and the list of people only
 * supplies a face.
 */
import { DAY_AND_TIME, formatDate } from '../../../core/i18n/formats.ts';
import { translateSentence } from '../../../core/i18n/sentences.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { formatDisplayName } from '../../../core/people/names.ts';
import type { AssigneeCandidate } from '../../../core/tasks/assignees/assigneeMatching.ts';
import { COMMENT_KIND_LABELS } from '../../../core/tasks/commentKinds.ts';
import type { CardComment } from '../../../core/tasks/comments.ts';
import { Avatar } from '../../../ui/avatar/Avatar.tsx';
import { DorozAvatar } from '../../../ui/avatar/DorozAvatar.tsx';
import { LongText } from '../../../ui/text/LongText.tsx';
import { CommentFileChip } from './CommentFileChip.tsx';

interface CommentItemProps {
  comment: CardComment;
  people: readonly AssigneeCandidate[];
}

export function CommentItem({ comment, people }: CommentItemProps) {
  const { author_name: author, kind, content, attachments, created_at: createdAt } = comment;
  // Stays empty for a comment without a kind, and the label is then left out.
  const kindLabel = kind && COMMENT_KIND_LABELS[kind];
  // Compared with the stored name, not with the formatted one shown in the heading.
  const isAssistant = author === 'Duroz';
  // The assistant's sentences are put into the reader's language; what a person wrote stays
  // exactly as typed.
  const text = isAssistant ? translateSentence(content) : content;
  // An author who is not in the list gives undefined, which spreads to no props, so the avatar has
  // only the name to go by.
  const face = people.find(({ id }) => id === comment.author_id)?.face;
  return (
    <li className="flex gap-2.5">
      {isAssistant ? <DorozAvatar size={32} alt="" /> : <Avatar name={author} {...face} />}
      <div className="min-w-0 flex-1">
        <p className="flex flex-wrap items-baseline gap-x-2 text-small">
          <span className="font-semibold">{formatDisplayName(author)}</span>
          {kindLabel && <span className="text-accent-text">{tx(kindLabel)}</span>}
          <time dateTime={createdAt} className="text-caption text-faint">
            {shortTime(createdAt)}
          </time>
        </p>
        {text && (
          <p className="mt-0.5 whitespace-pre-line wrap-anywhere">
            <LongText text={text} />
          </p>
        )}
        {attachments.length > 0 && (
          <div className="mt-1.5 flex flex-wrap gap-2">
            {attachments.map((attachment) => (
              <CommentFileChip key={attachment.url} attachment={attachment} />
            ))}
          </div>
        )}
      </div>
    </li>
  );
}

/**
 * Declared below the component that uses it, which works because it is called only when rendering,
 * after the module has loaded.
 */
const shortTime = (moment: string): string => formatDate(new Date(moment), DAY_AND_TIME);
