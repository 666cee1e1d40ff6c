/*
 * Shows who is typing, behind three dots that pulse 200 ms apart. The people come from the thread,
 * their names from the author details.
 */
import { useThread } from './threadContext.ts';
import { typingText, useTypingPeople } from './typing.ts';
import { useAuthorDetails } from './useThreadDetails.ts';

export function TypingLine() {
  const { thread, peerCount } = useThread();
  const people = useTypingPeople(thread);
  const known = useAuthorDetails(people);
  // A person whose name is not known yet adds an empty array and so drops out. If nobody is left,
  // there is no line.
  const names = people.flatMap(({ author_id }) => known.get(author_id)?.name ?? []);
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
