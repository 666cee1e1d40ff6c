import { type TouchEvent, useRef, useState, type WheelEvent } from 'react';

const LARGEST = 4;
const WHEEL_STEP = 0.15;

/** Wheel and two fingers enlarge a picture up to four times, around the place that they point at. */
export function usePinchZoom() {
  const [scale, setScale] = useState(1);
  const [origin, setOrigin] = useState('center');
  const pinch = useRef({ distance: 0, scale: 1 });

  const pointAt = (element: Element, x: number, y: number) => {
    // While enlarged the origin stays: moving it would make the picture jump.
    if (scale > 1) return;
    const box = element.getBoundingClientRect();
    setOrigin(`${x - box.left}px ${y - box.top}px`);
  };

  return {
    style: { transform: `scale(${scale})`, transformOrigin: origin },
    handlers: {
      onWheel(event: WheelEvent) {
        pointAt(event.currentTarget, event.clientX, event.clientY);
        setScale((current) => clampScale(current - Math.sign(event.deltaY) * WHEEL_STEP));
      },
      onTouchStart(event: TouchEvent) {
        if (event.touches.length !== 2) return;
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
    },
  };
}

function clampScale(scale: number): number {
  return Math.min(LARGEST, Math.max(1, scale));
}

function fingerDistance({ touches }: TouchEvent): number {
  return Math.hypot(touches[0]!.clientX - touches[1]!.clientX, touches[0]!.clientY - touches[1]!.clientY);
}
