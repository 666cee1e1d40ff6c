/*
 * Turns the typed text into found records, with a pause before each request and a flag for
 * loading.
 */
import { useEffect, useState } from 'react';
import { type SearchResult, SHORTEST_QUERY, searchWorkspace } from './searchWorkspace.ts';

const TYPING_PAUSE_MS = 180;

interface Answer {
  question: string;
  results: SearchResult[];
}
const NOTHING_ASKED: Answer = { question: '', results: [] };

/** Searches as soon as the typing rests. An answer to an older question is dropped. */
export function useSearchResults(
  workspaceId: string | null,
  query: string,
  visibleTabs: readonly string[] | null,
): { results: SearchResult[]; loading: boolean } {
  // Strings compare by value, so a new array with the same sections does not start another search.
  const question = JSON.stringify([workspaceId, query.trim(), visibleTabs]);
  const [answer, setAnswer] = useState(NOTHING_ASKED);

  useEffect(() => {
    const [space, words, tabs] = JSON.parse(question) as [string | null, string, string[] | null];
    if (words.length < SHORTEST_QUERY) {
      setAnswer(NOTHING_ASKED);
      return;
    }
    let wanted = true;
    const timer = setTimeout(async () => {
      // A thrown failure counts as an empty answer, which also ends the loading.
      const results = await searchWorkspace(space, words, tabs).catch(() => []);
      // Clearing the timer cannot recall a request already sent, so the flag drops its answer.
      if (wanted) setAnswer({ question, results });
    }, TYPING_PAUSE_MS);
    return () => {
      wanted = false;
      clearTimeout(timer);
    };
  }, [question]);

  if (query.trim().length < SHORTEST_QUERY) return { results: [], loading: false };
  // The previous records stay on screen until the new answer comes.
  return { results: answer.results, loading: answer.question !== question };
}
