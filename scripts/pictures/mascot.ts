/** The assistant as a figure: the application's tile with a face, arms and legs, in a box of 256 units. */

const SKIN = '#149b90';
/**
 * Arms and legs are stroked in this darker tone, which sets them off from the body.
 */
const SHADE = '#0b6f67';
const LIGHT = '#5fd3c6';
const INK = '#0e2a27';
const CREAM = '#fff8ec';
const AMBER = '#f2b04c';
const CORAL = '#ee7a64';

type Point = readonly [x: number, y: number];

/**
 * The strings are finished SVG fragments in the coordinates of the figure. What a pose leaves out
 * gets its default in mascotSvg.
 */
interface Pose {
  eyes?: string;
  mouth?: string;
  /** Shoulder, elbow and hand follow from where the hands are. */
  left?: Point;
  right?: Point;
  legs?: string;
  /** Degrees that the whole figure leans. */
  lean?: number;
  /**
   * Drawn first, so legs, arms and body cover it.
   */
  behind?: string;
  /** What it wears or holds, over the body; hands are drawn over it. */
  props?: string;
  /** Over everything, hands included. */
  front?: string;
}

/**
 * The faces and poses are built while the module loads. The helper functions below can already be
 * called then, but the colours are constants and must stand above this line.
 */
const OPEN_EYES = eyes((x) => `${oval(x, 112, 9, 12, INK)}${oval(x + 3, 107, 3, 4, '#fff')}`);
/**
 * Here y grows downward, so -13 bends the stroke up into a laughing arch, while the +10 of
 * CALM_EYES lets it sag like a lowered lid.
 */
const HAPPY_EYES = eyes((x) => line(`M${x - 10} 115q10-13 20 0`, INK, 6));
const CALM_EYES = eyes((x) => line(`M${x - 10} 110q10 10 20 0`, INK, 6));
/**
 * The pupil sits 3 units right of and 6 above the middle of the white, so the figure looks to the
 * upper right, where the dots of the "think" pose rise.
 */
const UP_EYES = eyes((x) => `${oval(x, 110, 11, 13, '#fff')}${oval(x + 3, 104, 6, 7, INK)}`);
const SMILE = line('M112 134q16 16 32 0', INK, 6);
const LAUGH = `<path d="M108 131h40q-3 24-20 24t-20-24z" fill="${INK}"/><path d="M117 149q11-8 22 0-5 6-11 6t-11-6z" fill="${CORAL}"/>`;
const SMALL_MOUTH = line('M120 139h16', INK, 6);

/**
 * The keys serve as file names for the stickers, so renaming one renames its picture.
 */
export const POSES: Record<string, Pose> = {
  hello: { mouth: LAUGH, right: [222, 58], left: [40, 160], front: line('M236 34q12 8 12 24M20 0', AMBER, 6) },
  work: { left: [44, 164], right: [214, 112], props: hardHat() + wrench(214, 96) },
  think: {
    eyes: UP_EYES,
    mouth: SMALL_MOUTH,
    left: [44, 168],
    right: [150, 160],
    props: line('M192 146q4 34-40 16', SHADE, 15),
    front: `${oval(204, 62, 6, 6, AMBER)}${oval(218, 42, 9, 9, AMBER)}${oval(236, 18, 12, 12, AMBER)}`,
  },
  done: { eyes: HAPPY_EYES, mouth: LAUGH, left: [40, 74], right: [216, 74], front: checkBadge(128, 190) },
  hurry: {
    mouth: LAUGH,
    lean: 10,
    left: [52, 176],
    right: [212, 108],
    legs: legs('M104 180l-26 22', 'M150 180l26 18'),
    behind: line('M4 96h34M0 128h26M8 160h30', AMBER, 7),
  },
  'new-task': { left: [82, 186], right: [174, 186], mouth: SMILE, props: clipboard() },
  zen: {
    eyes: CALM_EYES,
    left: [62, 186],
    right: [194, 186],
    legs: '',
    behind: oval(128, 214, 84, 18, AMBER),
    props: line('M84 190q24 22 74 16', SHADE, 19) + line('M172 190q-24 22-74 16', SHADE, 19) + sprout(128, 58),
  },
  shield: { left: [44, 164], right: [206, 176], front: shield() },
  thanks: { eyes: HAPPY_EYES, left: [96, 182], right: [160, 182], props: heart(128, 178) },
};

/**
 * The order of the pieces is their depth: the body hides the shoulders and hips, and the hands lie
 * over props to seem to hold them. The filter widens the outline by 5 units, blurs it and steepens
 * the edge (an alpha of 1/3 becomes 0, 1/2 becomes 1), then fills it white as a rim. It sits
 * outside the rotation, so the shadow falls straight down even when the figure leans.
 */
export function mascotSvg(pose: Pose, size: number): string {
  const left = pose.left ?? [40, 160];
  const right = pose.right ?? [216, 160];
  // The box is 16 units wider on each side than the figure's 256, which leaves room for the rim,
  // the shadow and a lean.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="-16 -16 288 288" width="${size}" height="${size}">
    <defs>
      <linearGradient id="skin" x1="0" y1="0" x2="0" y2="1"><stop stop-color="#1cb0a3"/><stop offset="1" stop-color="${SKIN}"/></linearGradient>
      <filter id="sticker" x="-20%" y="-20%" width="140%" height="140%">
        <feMorphology in="SourceAlpha" operator="dilate" radius="5"/><feGaussianBlur stdDeviation="1.2"/>
        <feComponentTransfer result="rim"><feFuncA type="linear" slope="6" intercept="-2"/></feComponentTransfer>
        <feFlood flood-color="#fff"/><feComposite in2="rim" operator="in" result="white"/>
        <feDropShadow in="white" dx="0" dy="3" stdDeviation="3" flood-color="#0e2a27" flood-opacity=".25" result="ground"/>
        <feMerge><feMergeNode in="ground"/><feMergeNode in="SourceGraphic"/></feMerge>
      </filter>
    </defs>
    <g filter="url(#sticker)"><g transform="rotate(${pose.lean ?? 0} 128 200)">
      ${pose.behind ?? ''}
      ${pose.legs ?? legs('M106 178v26', 'M150 178v26')}
      ${arm([68, 138], left)}${arm([188, 138], right)}
      <rect x="60" y="58" width="136" height="130" rx="44" fill="url(#skin)"/>
      <path d="M82 82q10-12 28-12" fill="none" stroke="${LIGHT}" stroke-width="7" stroke-linecap="round"/>
      ${oval(86, 132, 9, 6, CORAL, 0.75)}${oval(170, 132, 9, 6, CORAL, 0.75)}
      ${pose.eyes ?? OPEN_EYES}${pose.mouth ?? SMILE}
      ${pose.props ?? ''}
      ${oval(left[0], left[1], 13, 13, LIGHT)}${oval(right[0], right[1], 13, 13, LIGHT)}
      ${pose.front ?? ''}
    </g></g>
  </svg>`;
}

/**
 * One curve whose control point is the elbow: halfway from shoulder to hand, then pushed outward
 * and down, further for a raised hand. For the right arm of "hello", from (188, 138) to (222, 58),
 * the bend is 14 and the elbow (205 + 14, 98 + 14) = (219, 112).
 */
function arm([x, y]: Point, [handX, handY]: Point): string {
  const bend = handY < y ? 14 : 6;
  const elbowX = (x + handX) / 2 + (handX < 128 ? -bend : bend);
  return line(`M${x} ${y}Q${elbowX} ${(y + handY) / 2 + bend} ${handX} ${handY}`, SHADE, 15);
}

/**
 * Paths should begin above y = 188, the lower edge of the body, which is drawn later and hides the
 * joint.
 */
function legs(left: string, right: string): string {
  return line(left, SHADE, 18) + line(right, SHADE, 18);
}

/**
 * Both eyes lie 24 units from the middle line at x = 128.
 */
function eyes(draw: (x: number) => string): string {
  return draw(104) + draw(152);
}

/**
 * Width and height are radii: 30 gives an oval 60 units across.
 */
function oval(x: number, y: number, width: number, height: number, fill: string, opacity = 1): string {
  return `<ellipse cx="${x}" cy="${y}" rx="${width}" ry="${height}" fill="${fill}" opacity="${opacity}"/>`;
}

/**
 * Without fill="none" a curved stroke would also be filled with black.
 */
function line(path: string, colour: string, width: number): string {
  return `<path d="${path}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`;
}

/**
 * The brim runs from x = 54 to 202 and so juts out 6 units on either side of the body.
 */
function hardHat(): string {
  return `<path d="M66 82q4-50 62-50t62 50z" fill="${AMBER}"/><path d="M116 32h24v34h-24z" fill="#d98f2b"/>${line('M54 84h148', '#d98f2b', 12)}`;
}

/**
 * Before the turn, the handle reaches from 22 above the given point to 30 below it. "work" passes
 * a point 16 above its hand, so the hand closes over the handle.
 */
function wrench(x: number, y: number): string {
  return `<g transform="translate(${x} ${y}) rotate(18)">${line('M0 30v-52', '#8fa3a0', 13)}<path d="M-18-46a18 18 0 1 0 36 0l-11 9h-14z" fill="#8fa3a0"/></g>`;
}

function checkBadge(x: number, y: number): string {
  return `${oval(x, y, 30, 30, AMBER)}${line(`M${x - 13} ${y + 1}l9 10 18-20`, '#fff', 8)}`;
}

/**
 * The board spans x = 84 to 172; the hands of "new-task" at 82 and 174 grip its edges, so both
 * must move together.
 */
function clipboard(): string {
  const lines = line('M104 184h48M104 202h48M104 220h28', '#b9c9c5', 7);
  return `<rect x="84" y="156" width="88" height="82" rx="12" fill="${CREAM}" stroke="#d98f2b" stroke-width="6"/><rect x="108" y="146" width="40" height="18" rx="8" fill="#d98f2b"/>${lines}`;
}

/**
 * Centred on x = 186 and drawn in front, it covers much of the right hand of its pose.
 */
function shield(): string {
  return `<path d="M146 136q24-4 40-16 16 12 40 16 2 60-40 84-42-24-40-84z" fill="${AMBER}" stroke="#d98f2b" stroke-width="6" stroke-linejoin="round"/>${line('M169 168l13 14 24-28', '#fff', 9)}`;
}

/**
 * The side, 1 or -1, mirrors the leaf about the stem. At (128, 58) the stem starts just inside the
 * top of the body.
 */
function sprout(x: number, y: number): string {
  const leaf = (side: number) =>
    `<path d="M${x} ${y - 20}q${side * 6} -24 ${side * 32} -20q${side * -2} 24 ${side * -32} 20" fill="${LIGHT}"/>`;
  return `${line(`M${x} ${y + 2}v-24`, SHADE, 7)}${leaf(1)}${leaf(-1)}`;
}

/**
 * Two mirrored curves, from the tip 26 below the given point to the notch 18 above it and back.
 */
function heart(x: number, y: number): string {
  return `<path d="M${x} ${y + 26}c-52-34-24-66 0-44 24-22 52 10 0 44z" fill="${CORAL}"/>`;
}
