import { type PluginListenerHandle, registerPlugin } from '@capacitor/core';

/** What the phone's shell tells about the application itself. In a browser every call fails. */
interface AppPlugin {
  getInfo(): Promise<{ build: string; version: string }>;
  minimizeApp(): Promise<void>;
  addListener(event: 'appStateChange', listener: (state: { isActive: boolean }) => void): Promise<PluginListenerHandle>;
  addListener(event: 'backButton', listener: () => void): Promise<PluginListenerHandle>;
}

export const AppPlugin = registerPlugin<AppPlugin>('App');
