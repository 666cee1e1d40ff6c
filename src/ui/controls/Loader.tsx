/*
 * Shows that something is loading, either as a bare spinner or as a spinner above a changing
 * phrase. Both forms are polite live status regions, so a screen reader can announce them without
 * breaking into its speech. Only the block form calls useLoaderPhrase, which supplies the phrase
 * and whether it is visible at the moment.
 */
import { tx } from '../../core/i18n/translate.ts';
import { mergeClassNames } from './classNames.ts';
import { LoaderSpinner } from './LoaderSpinner.tsx';
import { useLoaderPhrase } from './useLoaderPhrase.ts';

interface LoaderProps {
  /** Covers the container that it stands in. */
  full?: boolean;
  /** The spinner alone. */
  compact?: boolean;
  size?: number;
}

export function Loader({ full = false, compact = false, size }: LoaderProps) {
  // When compact is set, full has no effect. An absent size stays undefined here, so that each
  // form applies its own default, 56 or 96.
  return compact ? <CompactLoader size={size} /> : <BlockLoader full={full} size={size} />;
}

/** For buttons and rows; takes the colour of the text around it. */
export function InlineLoader({ size = 20 }: { size?: number }) {
  return <CompactLoader size={size} />;
}

/**
 * The size also picks the layout: given one, the spinner sits in the line of text and keeps its
 * colour; without one it is centred in the accent colour.
 */
function CompactLoader({ size }: { size?: number }) {
  return (
    <span
      role="status"
      aria-live="polite"
      aria-label={tx('Загрузка...')}
      className={size ? 'inline-flex align-middle' : 'flex justify-center text-accent'}
    >
      <LoaderSpinner size={size ?? 56} />
    </span>
  );
}

function BlockLoader({ full, size = 96 }: { full: boolean; size?: number }) {
  const { phrase, isVisible } = useLoaderPhrase();
  const text = tx(phrase);
  return (
    <div
      role="status"
      aria-live="polite"
      aria-label={text}
      className={mergeClassNames(
        'flex flex-col items-center justify-center gap-5 text-accent',
        full ? 'absolute inset-0 bg-bg/85 backdrop-blur-md' : 'py-16',
      )}
    >
      <LoaderSpinner size={size} />
      <span
        className="font-mono text-muted text-small transition-opacity duration-180"
        style={{ opacity: isVisible ? 1 : 0 }}
      >
        {text}
      </span>
    </div>
  );
}
