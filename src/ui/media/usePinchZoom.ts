import { type PointerEvent, type TouchEvent, useRef, useState, type WheelEvent } from 'react';

const LARGEST = 4;
const WHEEL_STEP = 0.15;

interface Point {
  x: number;
  y: number;
}

/** The place around which the picture grows, and the size that the picture has at first. */
interface Origin extends Point {
  width: number;
  height: number;
}

/**
 * Wheel and two fingers enlarge a picture up to four times, around the place that they point at. The mouse or one finger
 * then moves it.
 */
export function usePinchZoom() {
  const [scale, setScale] = useState(1);
  const [origin, setOrigin] = useState<Origin | null>(null);
  const [shift, setShift] = useState<Point>({ x: 0, y: 0 });
  const pinch = useRef({ distance: 0, scale: 1 });
  const drag = useRef<Point | null>(null);
  const shown = origin ? clampShift(shift, origin, scale) : shift;

  const pointAt = (element: Element, x: number, y: number) => {
    // While enlarged the origin stays: moving it would make the picture jump.
    if (scale > 1) return;
    const { left, top, width, height } = element.getBoundingClientRect();
    setOrigin({ x: x - left, y: y - top, width, height });
    setShift({ x: 0, y: 0 });
  };
  const letGo = () => {
    drag.current = null;
  };

  return {
    style: {
      transform: `translate(${shown.x}px, ${shown.y}px) scale(${scale})`,
      transformOrigin: origin ? `${origin.x}px ${origin.y}px` : 'center',
    },
    handlers: {
      onWheel(event: WheelEvent) {
        pointAt(event.currentTarget, event.clientX, event.clientY);
        setScale((current) => clampScale(current - Math.sign(event.deltaY) * WHEEL_STEP));
      },
      onTouchStart(event: TouchEvent) {
        if (event.touches.length !== 2) return;
        letGo();
        const [first, second] = [event.touches[0]!, event.touches[1]!];
        pointAt(event.currentTarget, (first.clientX + second.clientX) / 2, (first.clientY + second.clientY) / 2);
        pinch.current = { distance: fingerDistance(event), scale };
      },
      onTouchMove(event: TouchEvent) {
        const { distance, scale: startScale } = pinch.current;
        if (event.touches.length === 2 && distance > 0) {
          setScale(clampScale((startScale * fingerDistance(event)) / distance));
        }
      },
      onPointerDown(event: PointerEvent) {
        if (!event.isPrimary || event.button !== 0 || scale === 1) return;
        event.currentTarget.setPointerCapture(event.pointerId);
        drag.current = { x: event.clientX - shown.x, y: event.clientY - shown.y };
      },
      onPointerMove(event: PointerEvent) {
        if (drag.current && event.isPrimary)
          setShift({ x: event.clientX - drag.current.x, y: event.clientY - drag.current.y });
      },
      onPointerUp: letGo,
      onPointerCancel: letGo,
    },
  };
}

/** As far as the edges of the enlarged picture reach those that it had at first. */
function clampShift({ x, y }: Point, origin: Origin, scale: number): Point {
  const within = (value: number, before: number, after: number) =>
    Math.min(before * (scale - 1), Math.max(-after * (scale - 1), value));
  return { x: within(x, origin.x, origin.width - origin.x), y: within(y, origin.y, origin.height - origin.y) };
}

function clampScale(scale: number): number {
  return Math.min(LARGEST, Math.max(1, scale));
}

function fingerDistance({ touches }: TouchEvent): number {
  return Math.hypot(touches[0]!.clientX - touches[1]!.clientX, touches[0]!.clientY - touches[1]!.clientY);
}
