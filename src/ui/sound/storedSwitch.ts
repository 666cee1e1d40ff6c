/** A switch of this device that is on unless it was turned off. */
export function readSwitch(key: string): boolean {
  try {
    const stored = localStorage.getItem(key);
    return stored !== '0' && stored !== 'false';
  } catch {
    return true;
  }
}

export function storeSwitch(key: string, on: boolean): void {
  try {
    localStorage.setItem(key, on ? '1' : '0');
  } catch {
    // The switch then holds as long as nothing reads it again.
  }
}
