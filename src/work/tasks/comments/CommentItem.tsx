import { DAY_AND_TIME, formatDate } from '../../../core/i18n/formats.ts';
import { translateSentence } from '../../../core/i18n/sentences.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { formatDisplayName } from '../../../core/people/names.ts';
import { COMMENT_KIND_LABELS } from '../../../core/tasks/commentKinds.ts';
import type { CardComment } from '../../../core/tasks/comments.ts';
import { LongText } from '../../../ui/text/LongText.tsx';
import { CommentFileChip } from './CommentFileChip.tsx';

export function CommentItem({ comment }: { comment: CardComment }) {
  const { author_name: author, kind, content, attachments, created_at: createdAt } = comment;
  const kindLabel = kind && COMMENT_KIND_LABELS[kind];
  const text = author === 'Duroz' ? translateSentence(content) : content;
  return (
    <li className="flex gap-2.5">
      <span
        aria-hidden
        className="grid size-8 shrink-0 place-items-center rounded-full bg-accent/14 font-bold text-accent-text text-small"
      >
        {author.trim().charAt(0).toUpperCase()}
      </span>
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

const shortTime = (moment: string): string => formatDate(new Date(moment), DAY_AND_TIME);
