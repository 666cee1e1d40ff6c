/*
 * Keeps the list of live toasts and gives the tree an API to add to it. Toasts are added through
 * `show`, which appends one and starts the timer that dismisses it; `ToastStack` draws the list
 * and can dismiss sooner. The API keeps its identity, so its consumers do not render again when
 * toasts come and go.
 */
import { type ReactNode, useCallback, useMemo, useRef, useState } from 'react';
import { playSound } from '../sound/playSound.ts';
import { ToastStack } from './ToastStack.tsx';
import { type Toast, type ToastApi, ToastContext } from './useToast.ts';

const ORDINARY_MS = 4000;
const ERROR_MS = 5000;
/** Time to read the explanation, or to press the button. */
const LONG_MS = 8000;
/**
 * Includes the new toast: `toast` keeps the last of the others with slice(1 - 2) and appends its
 * own. A value of 1 would give slice(0), which keeps them all.
 */
const MOST_TOASTS = 2;
/** In which a screen tells of what it has just done. */
const MOMENT_MS = 600;

export function ToastProvider({ children }: { children: ReactNode }) {
  const [toasts, setToasts] = useState<Toast[]>([]);
  // The timer of a toast closed by hand still fires, and then finds no such id to remove.
  const dismiss = useCallback((id: string) => setToasts((shown) => shown.filter((toast) => toast.id !== id)), []);
  const change = useRef({ setToasts, dismiss });
  const api = useMemo(() => createToastApi(change.current.setToasts, change.current.dismiss), []);

  return (
    <ToastContext value={api}>
      {children}
      <ToastStack toasts={toasts} onDismiss={dismiss} />
    </ToastContext>
  );
}

type ChangeToasts = (change: (shown: Toast[]) => Toast[]) => void;

function createToastApi(changeToasts: ChangeToasts, dismiss: (id: string) => void): ToastApi {
  // Counts the toasts shown, whatever their type, for `infoUnlessTold` to compare. A plain
  // variable will do, as nothing draws it.
  let told = 0;
  // `place` decides which of the shown toasts stay. It runs on the latest list, so toasts added in
  // quick succession see each other.
  const show = (toast: Toast, durationMs: number, place: (shown: Toast[]) => Toast[]) => {
    told += 1;
    changeToasts((shown) => [...place(shown), toast]);
    setTimeout(() => dismiss(toast.id), durationMs);
  };

  // A toast with the same title is replaced, not repeated; the new one has its own id, so the old
  // timer cannot cut it short.
  const toast: ToastApi['toast'] = (type, title, message, durationMs = ORDINARY_MS) =>
    show({ id: newToastId(), type, title, message }, durationMs, (shown) =>
      shown.filter((other) => other.title !== title).slice(1 - MOST_TOASTS),
    );

  const info: ToastApi['info'] = (title, message, durationMs) => {
    playSound('tap');
    toast('info', title, message, durationMs);
  };

  return {
    toast,
    info,
    // A falsy `sound` keeps it silent; leaving it out plays 'save'.
    success(title, message, durationMs, sound = 'save') {
      if (sound) playSound(sound);
      toast('success', title, message, durationMs);
    },
    error(title, message, durationMs = message ? LONG_MS : ERROR_MS) {
      playSound('error');
      toast('error', title, message, durationMs);
    },
    // Waits 600 ms and speaks only if the count has not moved: a toast shown after 200 ms raises
    // `told`, and this one is dropped.
    infoUnlessTold(title, message) {
      const before = told;
      setTimeout(() => told === before && info(title, message), MOMENT_MS);
    },
    warning(title, message, durationMs) {
      playSound('warning');
      toast('warning', title, message, durationMs);
    },
    // Pushes out no other toast, plays no sound and stays for LONG_MS.
    action(title, actionLabel, onAction, message, type = 'success') {
      const id = newToastId();
      show({ id, type, title, message, actionLabel, onAction }, LONG_MS, (shown) => shown);
    },
  };
}

function newToastId(): string {
  return Math.random().toString(36).slice(2);
}
