interface Spring {
  stiffness: number;
  damping: number;
  mass?: number;
}

/** How near to its end a spring counts as resting. */
const REST = 0.002;
const STEP_MS = 1000 / 60;
const LONGEST_MS = 1200;

/** The way of a spring from 0 to 1, one value a frame, until it rests. */
export function springPositions({ stiffness, damping, mass = 1 }: Spring): number[] {
  const positions = [0];
  const slices = 16;
  const slice = STEP_MS / 1000 / slices;
  let position = 0;
  let speed = 0;
  while (positions.length * STEP_MS < LONGEST_MS) {
    for (let i = 0; i < slices; i++) {
      speed += ((stiffness * (1 - position) - damping * speed) / mass) * slice;
      position += speed * slice;
    }
    positions.push(position);
    if (Math.abs(1 - position) < REST && Math.abs(speed) < REST * 10) break;
  }
  positions[positions.length - 1] = 1;
  return positions;
}

const hasLinearEasing =
  typeof CSS === 'undefined' || CSS.supports?.('animation-timing-function', 'linear(0, 1)') !== false;

/**
 * A spring as the browser's own transitions take it: "417ms linear(0, 0.02, …)", to stand behind a property's or an
 * animation's name. Browsers that cannot follow a list of values get the design's ordinary curve.
 */
function spring(settings: Spring): string {
  const positions = springPositions(settings);
  const duration = Math.round((positions.length - 1) * STEP_MS);
  if (!hasLinearEasing) return `${duration}ms cubic-bezier(.2, .8, .2, 1)`;
  return `${duration}ms linear(${positions.map((value) => Number(value.toFixed(3))).join(', ')})`;
}

/** Toasts and rows of tools. */
export const SPRING_STANDARD = spring({ stiffness: 350, damping: 30 });
/** What answers a finger. */
export const SPRING_PRESS = spring({ stiffness: 450, damping: 22, mass: 0.8 });
export const SPRING_SHEET = spring({ stiffness: 300, damping: 28 });
export const SPRING_MODAL = spring({ stiffness: 380, damping: 28, mass: 0.8 });
/** An action that turns into its progress. */
export const SPRING_INLINE = spring({ stiffness: 400, damping: 35 });
/** A value that turns into its field. */
export const SPRING_SWAP = spring({ stiffness: 420, damping: 28, mass: 0.6 });
