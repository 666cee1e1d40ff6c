import { useEffect } from 'react';
import { resumeDorozRequests } from '../assistant/chat/pipeline/orchestratorClient.ts';
import { onWindowEvent } from '../core/events/windowEvents.ts';
import { onAppResume } from '../core/live/appResume.ts';
import { followOtherTabs } from '../core/offline/otherTabs.ts';
import { reviveChannels } from '../messaging/data/channels.ts';
import { saveAwaitedActs } from '../work/tasks/act/awaitedActs.ts';

/** What goes on in the background for as long as somebody is signed in. */
export function useStartupDuties(): void {
  useEffect(() => followOtherTabs(), []);
  useEffect(() => {
    // What fails now is tried again at the next sign of life.
    const resume = () => {
      for (const duty of [resumeDorozRequests, saveAwaitedActs]) void duty().catch(() => undefined);
    };
    resume();
    const wakeUp = () => {
      reviveChannels();
      resume();
    };
    const stopResume = onAppResume(wakeUp);
    const stopActs = onWindowEvent('task-finished', () => void saveAwaitedActs().catch(() => undefined));
    window.addEventListener('online', wakeUp);
    return () => {
      stopResume();
      stopActs();
      window.removeEventListener('online', wakeUp);
    };
  }, []);
}
