/*
 * Turns pointer events into wanted crops, which the caller has to clamp. Each press records the
 * crop and the points at that moment, and each move is measured from that record and not from the
 * previous move, so rounding or clamping on the way doesn't add up.
 */
import { type PointerEvent, useRef } from 'react';
import type { Crop } from './cropGeometry.ts';

type Point = { x: number; y: number };

const distance = ([one, other]: Point[]) => Math.hypot(one.x - other.x, one.y - other.y);

/** One pointer moves the picture, two zoom it. Lifting either ends both, so that the picture doesn't jump. */
export function useCropGesture(crop: Crop, onChange: (crop: Crop) => void) {
  const pointers = useRef(new Map<number, Point>());
  const start = useRef<{ crop: Crop; points: Point[] }>(null);
  // A Map keeps the place of a key that is set again, so these points match those of `start` by
  // index.
  const follow = (event: PointerEvent) => [
    ...pointers.current.set(event.pointerId, { x: event.clientX, y: event.clientY }).values(),
  ];
  const end = () => pointers.current.clear();

  return {
    onPointerDown(event: PointerEvent) {
      if (event.button !== 0) return;
      event.currentTarget.setPointerCapture(event.pointerId);
      // A second finger starts afresh from the present crop, so switching from moving to zooming
      // makes no jump.
      start.current = { crop, points: follow(event) };
    },
    onPointerMove(event: PointerEvent) {
      // After a lift the map is empty, so a finger still down is ignored until it is pressed
      // again.
      if (!start.current || !pointers.current.has(event.pointerId)) return;
      const { crop: before, points } = start.current;
      const now = follow(event);
      if (now.length === 1) {
        onChange({ ...before, x: before.x + now[0].x - points[0].x, y: before.y + now[0].y - points[0].y });
      } else if (distance(points) > 0) {
        // Fingers 100 pixels apart that spread to 150 take a zoom of 1 to 1.5.
        onChange({ ...before, zoom: (before.zoom * distance(now)) / distance(points) });
      }
    },
    onPointerUp: end,
    onPointerCancel: end,
  };
}
