/** How all chats of this device look. */
export interface ChatAppearance {
  /**
   * These types come from `CHOICES`, so what the compiler accepts and what is accepted from
   * storage can't drift apart.
   */
  background: (typeof CHOICES.background)[number];
  tone: (typeof CHOICES.tone)[number];
  shape: (typeof CHOICES.shape)[number];
  frame: (typeof CHOICES.frame)[number];
  density: (typeof CHOICES.density)[number];
  /** Pixels, 14 to 18. */
  textSize: number;
  /** Per cent of the wallpaper's strength. */
  intensity: number;
}

/**
 * The only values that a stored choice may have. `as const` keeps them literal, as the types above
 * need. A new tone, background, shape or frame also needs its entry in the matching table below; a
 * new density would get the comfortable spacing.
 */
const CHOICES = {
  background: ['plain', 'aurora', 'paper', 'facets'],
  tone: ['teal', 'warm', 'graphite'],
  shape: ['soft', 'round', 'cut'],
  frame: ['none', 'fine', 'defined'],
  density: ['comfortable', 'compact'],
} as const;

/**
 * Also the fallback for each single field, and the very object that the first preset holds, so it
 * must not be mutated.
 */
export const DEFAULT_CHAT_APPEARANCE: ChatAppearance = {
  background: 'aurora',
  tone: 'teal',
  shape: 'soft',
  frame: 'fine',
  density: 'comfortable',
  textSize: 16,
  intensity: 60,
};

export interface ChatAppearancePreset {
  id: string;
  name: string;
  hint: string;
  values: ChatAppearance;
}

/**
 * The spread comes first, so a preset names only what differs: 'graphite' keeps text size 16 and
 * intensity 60.
 */
export const CHAT_APPEARANCE_PRESETS: ChatAppearancePreset[] = [
  { id: 'doroz', name: 'Duroz', hint: 'Мягкий свет и бирюза', values: DEFAULT_CHAT_APPEARANCE },
  {
    id: 'graphite',
    name: 'Графит',
    hint: 'Чётко и сдержанно',
    values: {
      ...DEFAULT_CHAT_APPEARANCE,
      background: 'plain',
      tone: 'graphite',
      shape: 'cut',
      frame: 'defined',
      density: 'compact',
    },
  },
  {
    id: 'warm',
    name: 'Тёплый свет',
    hint: 'Для близких разговоров',
    values: { ...DEFAULT_CHAT_APPEARANCE, background: 'paper', tone: 'warm', shape: 'round', frame: 'none' },
  },
  {
    id: 'contour',
    name: 'Контур',
    hint: 'Геометрия и тонкие грани',
    values: { ...DEFAULT_CHAT_APPEARANCE, background: 'facets', shape: 'cut', frame: 'defined', intensity: 45 },
  },
];

/** A full appearance from whatever was stored; what is missing or unknown takes its default. */
export function normalizeChatAppearance(value: unknown): ChatAppearance {
  // An array passes as an object but has none of the fields, so [1] gives the defaults, just like
  // null.
  const stored = (value && typeof value === 'object' ? value : {}) as Record<string, unknown>;
  const choice = <Field extends keyof typeof CHOICES>(field: Field): ChatAppearance[Field] => {
    const known: readonly unknown[] = CHOICES[field];
    return (known.includes(stored[field]) ? stored[field] : DEFAULT_CHAT_APPEARANCE[field]) as ChatAppearance[Field];
  };
  // Built field by field, which drops unknown stored keys. `??` lets an intensity of 0 stand,
  // where `||` would turn it into 60.
  return {
    background: choice('background'),
    tone: choice('tone'),
    shape: choice('shape'),
    frame: choice('frame'),
    density: choice('density'),
    textSize: wholeNumber(stored.textSize, 14, 18) ?? DEFAULT_CHAT_APPEARANCE.textSize,
    intensity: wholeNumber(stored.intensity, 0, 100) ?? DEFAULT_CHAT_APPEARANCE.intensity,
  };
}

/**
 * Rounds, then clamps: 101 becomes 100 for a range of 0 to 100. Numeric strings, NaN and
 * infinities give undefined, so that the caller's default applies instead of a limit.
 */
function wholeNumber(value: unknown, least: number, most: number): number | undefined {
  if (typeof value !== 'number' || !Number.isFinite(value)) return undefined;
  return Math.min(most, Math.max(least, Math.round(value)));
}

/**
 * These end up inside `rgb(… / alpha)`, so the variables they point to must hold bare colour
 * channels, not a finished colour.
 */
const TONES = {
  teal: 'var(--app-accent)',
  warm: 'var(--app-warning)',
  graphite: 'var(--app-secondary)',
};

/**
 * Filled while the module loads, before the line of `tone` is reached; this works because function
 * declarations are hoisted. The paper gradient draws a single dot and relies on the 18px pattern
 * size to repeat it, while the facets repeat by themselves, a 1px line every 81px.
 */
const WALLPAPERS = {
  plain: 'none',
  aurora: [
    `radial-gradient(ellipse at top left, ${tone(0.28)}, transparent 65%)`,
    `radial-gradient(ellipse at bottom right, ${tone(0.18)}, transparent 60%)`,
  ].join(', '),
  paper: `radial-gradient(circle, ${tone(0.22)} 0.7px, transparent 1px)`,
  facets: [
    `repeating-linear-gradient(135deg, transparent 0 80px, ${tone(0.12)} 80px 81px)`,
    `repeating-linear-gradient(45deg, transparent 0 80px, ${tone(0.08)} 80px 81px)`,
  ].join(', '),
};

/**
 * Corners run clockwise from the top left: the tight 6px corner of 'soft' is at the bottom right
 * for mine and at the bottom left for theirs.
 */
const RADII = {
  soft: { mine: '18px 18px 6px 18px', theirs: '18px 18px 18px 6px' },
  round: { mine: '24px', theirs: '24px' },
  cut: { mine: '6px 18px 6px 18px', theirs: '18px 6px 18px 6px' },
};

const FRAMES = {
  none: { mine: 'transparent', theirs: 'transparent' },
  fine: { mine: tone(0.25), theirs: 'rgb(var(--app-border) / 0.6)' },
  defined: { mine: tone(0.6), theirs: 'rgb(var(--app-border) / 1)' },
};

/** The appearance as the style variables that the stylesheet of the chats reads. */
export function chatAppearanceVars(value: unknown): Record<`--app-chat-${string}`, string> {
  // Normalizing again lets callers pass anything, even undefined, and guarantees that the table
  // lookups below find an entry.
  const look = normalizeChatAppearance(value);
  const isCompact = look.density === 'compact';
  return {
    '--app-chat-tone': TONES[look.tone],
    '--app-chat-wallpaper': WALLPAPERS[look.background],
    '--app-chat-pattern-size': look.background === 'paper' ? '18px 18px' : '100% 100%',
    '--app-chat-intensity': String(look.intensity / 100),
    '--app-chat-mine-radius': RADII[look.shape].mine,
    '--app-chat-theirs-radius': RADII[look.shape].theirs,
    '--app-chat-mine-border': FRAMES[look.frame].mine,
    '--app-chat-theirs-border': FRAMES[look.frame].theirs,
    '--app-chat-padding': isCompact ? '6px 10px' : '9px 13px',
    '--app-chat-gap': isCompact ? '5px' : '10px',
    '--app-chat-font-size': `${look.textSize}px`,
  };
}

/**
 * The variable stays unresolved in the text, so one string serves all tones.
 */
function tone(alpha: number): string {
  return `rgb(var(--app-chat-tone) / ${alpha})`;
}
