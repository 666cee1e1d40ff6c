import { deviceValues } from '../../core/storage/storedValues.ts';

/** A switch of this device that is on unless it was turned off. */
export function readSwitch(key: string): boolean {
  const stored = deviceValues.read(key);
  return stored !== '0' && stored !== 'false';
}

export function storeSwitch(key: string, on: boolean): void {
  deviceValues.write(key, on ? '1' : '0');
}
