import { type CSSProperties, useRef, useState } from 'react';
import { LAYERS } from '../dialogs/layers.ts';
import { Presence } from '../motion/Presence.tsx';
import { SPRING_STANDARD } from '../motion/springs.ts';
import { ToastCard } from './ToastCard.tsx';
import type { Toast } from './useToast.ts';
import { useTopBelowBars } from './useTopBelowBars.ts';

interface ToastStackProps {
  toasts: Toast[];
  onDismiss: (id: string) => void;
}

export function ToastStack({ toasts, onDismiss }: ToastStackProps) {
  // Also holds the removed toasts, until they have left the screen.
  const [drawn, setDrawn] = useState<Toast[]>([]);
  const added = toasts.filter((toast) => !drawn.includes(toast));
  if (added.length > 0) setDrawn([...drawn, ...added]);

  const stack = useRef<HTMLDivElement>(null);
  const top = useTopBelowBars(stack, drawn.length > 0);

  return (
    <div
      ref={stack}
      className="pointer-events-none fixed inset-x-4 flex flex-col sm:left-auto sm:w-96"
      style={
        {
          zIndex: LAYERS.toast,
          top: `max(1rem, env(safe-area-inset-top), ${top}px)`,
          '--toast-spring': SPRING_STANDARD,
        } as CSSProperties
      }
    >
      {drawn.map((toast) => (
        <Presence
          key={toast.id}
          open={toasts.includes(toast)}
          onGone={() => setDrawn((shown) => shown.filter((other) => other !== toast))}
        >
          <ToastCard toast={toast} onDismiss={() => onDismiss(toast.id)} />
        </Presence>
      ))}
    </div>
  );
}
