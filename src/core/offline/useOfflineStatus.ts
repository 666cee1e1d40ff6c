import { useSyncExternalStore } from 'react';
import { isBrowserOffline, onConnectivityChange } from './connectivity.ts';

/** Whether the device is offline, followed for the life of the component. */
export const useOfflineStatus = (): boolean => useSyncExternalStore(onConnectivityChange, isBrowserOffline);
