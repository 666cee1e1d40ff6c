import { tx } from '../../../core/i18n/translate.ts';
import { CommentFileChip } from '../comments/CommentFileChip.tsx';
import { useComments } from '../comments/useComments.ts';

/** The files of a closed task. Any file of a comment counts as proof, and the task closes as soon as one is there. */
export function ProofFiles({ taskId }: { taskId: string }) {
  const files = useComments(taskId).comments.flatMap(({ attachments }) => attachments);
  if (files.length === 0) return null;
  return (
    <section aria-label={tx('Доказательство')}>
      <h3 className="mb-1.5 font-semibold text-muted text-small">{tx('Доказательство')}</h3>
      <div className="flex flex-wrap items-center gap-2">
        {files.map((file) => (
          <CommentFileChip key={file.url} attachment={file} />
        ))}
      </div>
    </section>
  );
}
