import { useEffect } from 'react';
import { resumeDorozRequests } from '../assistant/chat/pipeline/orchestratorClient.ts';
import { onAppResume } from '../core/live/appResume.ts';

/** Acts are large to make, and mostly none is awaited: their writer comes when it is needed. */
const makeAwaitedActs = async () => (await import('../work/tasks/act/saveCompletedWorkAct.ts')).saveAwaitedActs();

/** What goes on in the background for as long as somebody is signed in. */
export function useStartupDuties(): void {
  useEffect(() => {
    // What fails now is tried again at the next sign of life.
    const resume = () => {
      for (const duty of [resumeDorozRequests, makeAwaitedActs]) void duty().catch(() => undefined);
    };
    resume();
    const stopResume = onAppResume(resume);
    window.addEventListener('online', resume);
    return () => {
      stopResume();
      window.removeEventListener('online', resume);
    };
  }, []);
}
