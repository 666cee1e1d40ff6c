/*
 * Turns a named kind of feedback into a call of the phone's plugin or, without the plugin, into a
 * browser vibration. One table holds both forms for each kind. triggerHaptic walks through a
 * kind's plugin calls in order until one succeeds, and moves on only when the shell lacks the
 * call. The exported shorthands start it without waiting for the result.
 */
import { Capacitor, registerPlugin } from '@capacitor/core';

export type HapticKind =
  'success' | 'complete' | 'confirm' | 'scan' | 'undo' | 'warning' | 'error' | 'impact' | 'selection';

/** The phone shell's plugin. */
interface HapticsPlugin {
  notification(options: { type: 'SUCCESS' | 'WARNING' | 'ERROR' }): Promise<void>;
  impact(options: { style: 'LIGHT' | 'MEDIUM' }): Promise<void>;
  selectionChanged(): Promise<void>;
}

type PluginCall = (plugin: HapticsPlugin) => Promise<void>;

const notify =
  (type: 'SUCCESS' | 'WARNING' | 'ERROR'): PluginCall =>
  (plugin) =>
    plugin.notification({ type });
const impact =
  (style: 'LIGHT' | 'MEDIUM'): PluginCall =>
  (plugin) =>
    plugin.impact({ style });

/** The plugin's calls, the next one standing in for one that the shell lacks, and the browser's vibration in ms. */
const FEEL: Record<HapticKind, { calls: PluginCall[]; pattern: number[] }> = {
  success: { calls: [notify('SUCCESS')], pattern: [20, 40, 25] },
  complete: { calls: [notify('SUCCESS')], pattern: [20, 40, 25] },
  confirm: { calls: [impact('MEDIUM'), notify('SUCCESS')], pattern: [25, 50] },
  scan: { calls: [impact('LIGHT')], pattern: [35] },
  undo: { calls: [notify('WARNING')], pattern: [30, 40, 15] },
  warning: { calls: [notify('WARNING')], pattern: [40, 30, 40] },
  error: { calls: [notify('ERROR')], pattern: [50, 40, 50, 40] },
  impact: { calls: [impact('MEDIUM')], pattern: [20] },
  selection: { calls: [(plugin) => plugin.selectionChanged(), impact('LIGHT')], pattern: [12] },
};
const FAILED_CALL_PATTERN = [15];

const Haptics = registerPlugin<HapticsPlugin>('Haptics');

/** Lets the phone answer the finger. Never fails. */
export async function triggerHaptic(kind: HapticKind = 'selection'): Promise<void> {
  // The types rule out an unknown kind, but a value forced past them still gets the feel of a
  // selection.
  const { calls, pattern } = FEEL[kind] ?? FEEL.selection;
  if (!Capacitor.isPluginAvailable('Haptics')) return vibrate(pattern);
  for (const call of calls) {
    try {
      // The await is needed: a promise returned without it would reject outside this try, and the
      // next call would not be tried.
      return await call(Haptics);
    } catch (failure) {
      // A call that exists but failed ends the search with one 15 ms pulse, whatever the kind.
      if (!isMissingCall(failure)) return vibrate(FAILED_CALL_PATTERN);
    }
  }
  // Reached when the shell lacks each listed call: "scan" without impact vibrates for 35 ms.
  vibrate(pattern);
}

function isMissingCall(failure: unknown): boolean {
  return (failure as { code?: string } | null)?.code === 'UNIMPLEMENTED';
}

function vibrate(pattern: number[]): void {
  try {
    // Browsers without vibration have no such method, and the optional call then does nothing.
    navigator.vibrate?.(pattern);
  } catch {
    // A phone that does not vibrate is no failure.
  }
}

export const hapticSuccess = () => void triggerHaptic('success');
export const hapticComplete = () => void triggerHaptic('complete');
export const hapticConfirm = () => void triggerHaptic('confirm');
export const hapticScan = () => void triggerHaptic('scan');
export const hapticUndo = () => void triggerHaptic('undo');
export const hapticSelection = () => void triggerHaptic('selection');
export const hapticWarning = () => void triggerHaptic('warning');
export const hapticError = () => void triggerHaptic('error');
