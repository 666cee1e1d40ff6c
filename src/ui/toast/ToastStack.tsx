import { type CSSProperties, useState } from 'react';
import { LAYERS } from '../dialogs/layers.ts';
import { Presence } from '../motion/Presence.tsx';
import { SPRING_STANDARD } from '../motion/springs.ts';
import { ToastCard } from './ToastCard.tsx';
import type { Toast } from './useToast.ts';

interface ToastStackProps {
  toasts: Toast[];
  onDismiss: (id: string) => void;
}

export function ToastStack({ toasts, onDismiss }: ToastStackProps) {
  // Also holds the removed toasts, until they have left the screen.
  const [drawn, setDrawn] = useState<Toast[]>([]);
  const added = toasts.filter((toast) => !drawn.includes(toast));
  if (added.length > 0) setDrawn([...drawn, ...added]);

  return (
    <div
      className="pointer-events-none fixed inset-x-4 top-[max(1rem,env(safe-area-inset-top))] flex flex-col sm:left-auto sm:w-96"
      style={{ zIndex: LAYERS.toast, '--toast-spring': SPRING_STANDARD } as CSSProperties}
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
