/** The colours in which a card says what kind of thing happened: `text` for a word, `chip` for a tinted ground. */
export const CARD_TONES = {
  success: { text: 'text-success', chip: 'bg-success/10 text-success' },
  warning: { text: 'text-warning', chip: 'bg-warning/10 text-warning' },
  error: { text: 'text-danger', chip: 'bg-danger/10 text-danger' },
  accent: { text: 'text-accent-text', chip: 'bg-accent/10 text-accent-text' },
  text: { text: 'text-text', chip: 'bg-sunken text-text' },
  muted: { text: 'text-muted', chip: 'bg-sunken text-muted' },
  neutral: { text: 'text-text', chip: 'bg-sunken text-muted' },
} as const;
