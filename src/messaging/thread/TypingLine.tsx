import { useThread } from './threadContext.ts';
import { typingText, useTypingNames } from './typing.ts';

export function TypingLine() {
  const { thread, peerCount } = useThread();
  const names = useTypingNames(thread);
  if (names.length === 0) return null;
  return (
    <p
      className={`mt-1.5 flex shrink-0 items-center gap-0.75 pr-4 text-muted text-small ${peerCount > 1 ? 'pl-13' : 'pl-4'}`}
    >
      {[0, 200, 400].map((delay) => (
        <span
          key={delay}
          aria-hidden
          className="size-1.25 shrink-0 animate-pulse rounded-full bg-accent"
          style={{ animationDelay: `${delay}ms` }}
        />
      ))}
      <span className="ml-1 truncate">{typingText(names)}</span>
    </p>
  );
}
