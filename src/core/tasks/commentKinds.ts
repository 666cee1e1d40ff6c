/**
 * Holds the kinds of comment; a new one fails type checking until labelled.
 */
export const COMMENT_KINDS = ['solution', 'conclusion', 'unresolved'] as const;
export type CommentKind = (typeof COMMENT_KINDS)[number];

export const COMMENT_KIND_LABELS: Record<CommentKind, string> = {
  solution: 'Решение',
  conclusion: 'Вывод',
  unresolved: 'Не решено',
};
