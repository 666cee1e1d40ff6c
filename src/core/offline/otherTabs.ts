import { emit, onWindowEvent, type WindowEvents } from '../events/windowEvents.ts';
import { followOtherTab } from '../warehouse/warehouseOwner.ts';

/** They tell of records on this device, which all its tabs show. */
const SHARED_EVENTS = ['doroz-offline-queue', 'doroz-work-overlay', 'doroz-warehouse-cache'] as const;

type SharedEvent = {
  [Name in (typeof SHARED_EVENTS)[number]]: { name: Name; detail: WindowEvents[Name] };
}[(typeof SHARED_EVENTS)[number]];

/** What one tab writes without a network, the others show at once. Returns the stop function. */
export function followOtherTabs(): () => void {
  const tabs = new BroadcastChannel('doroz-records');
  let isHearing = false;
  const stops = SHARED_EVENTS.map((name) =>
    onWindowEvent(name, (detail) => {
      // Its own tab has told the user of a new draft, and sends it.
      if (!isHearing) tabs.postMessage({ name, detail: { ...detail, draft: undefined } });
    }),
  );
  tabs.onmessage = ({ data }: MessageEvent<SharedEvent>) => {
    if (data.name === 'doroz-warehouse-cache') return void followOtherTab(data.detail);
    isHearing = true;
    emit(data.name, data.detail as never);
    isHearing = false;
  };
  return () => {
    for (const stop of stops) stop();
    tabs.close();
  };
}
