import { createContext, useContext } from 'react';
import type { SoundKind } from '../sound/soundCatalogue.ts';

type ToastType = 'success' | 'error' | 'info' | 'warning';

/** One visible notice. Its texts are shown as given: pass them through `tx`. */
export interface Toast {
  id: string;
  type: ToastType;
  title: string;
  message?: string;
  actionLabel?: string;
  onAction?: () => void;
}

export interface ToastApi {
  toast(type: ToastType, title: string, message?: string, durationMs?: number): void;
  /** An empty `sound` keeps it silent. */
  success(title: string, message?: string, durationMs?: number, sound?: SoundKind | ''): void;
  error(title: string, message?: string, durationMs?: number): void;
  info(title: string, message?: string, durationMs?: number): void;
  /** For what the screen behind an action mostly tells itself: stays away when another notice comes at once. */
  infoUnlessTold(title: string, message?: string): void;
  warning(title: string, message?: string, durationMs?: number): void;
  action(title: string, actionLabel: string, onAction: () => void, message?: string, type?: ToastType): void;
}

export const ToastContext = createContext<ToastApi | null>(null);

export function useToast(): ToastApi {
  const api = useContext(ToastContext);
  if (!api) throw new Error('useToast must be used within ToastProvider');
  return api;
}
