import { type CSSProperties, useRef, useState } from 'react';
import { LAYERS } from '../dialogs/layers.ts';
import { Presence } from '../motion/Presence.tsx';
import { SPRING_STANDARD } from '../motion/springs.ts';
import { ToastCard } from './ToastCard.tsx';
import { usePlaceOfToasts } from './usePlaceOfToasts.ts';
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

  const stack = useRef<HTMLDivElement>(null);
  const place = usePlaceOfToasts(stack, drawn.length > 0);

  return (
    <div
      ref={stack}
      // On a phone it leaves the column of round buttons at the right; in a wide window it lies on the side bar.
      className="pointer-events-none fixed right-22 left-4 flex max-w-96 flex-col lg:right-auto lg:left-2 lg:w-60"
      style={{ zIndex: LAYERS.toast, '--toast-spring': SPRING_STANDARD, ...place } as CSSProperties}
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
