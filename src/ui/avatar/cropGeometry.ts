export const AVATAR_CROP_SIZE = 280;
export const AVATAR_OUTPUT_SIZE = 512;
export const MAX_ZOOM = 3.5;

export interface Size {
  width: number;
  height: number;
}

/** The offset of the picture's centre from the circle's, in pixels of the screen. */
export interface Crop {
  x: number;
  y: number;
  zoom: number;
}

const within = (value: number, least: number, most: number) => Math.min(most, Math.max(least, value));

/** Where the picture lies on a square with this side. At zoom 1 its shorter side fills the square. */
export function placePicture(picture: Size, { x, y, zoom }: Crop, side = AVATAR_CROP_SIZE) {
  const factor = (side / Math.min(picture.width, picture.height)) * zoom;
  const [width, height] = [picture.width * factor, picture.height * factor];
  const scale = side / AVATAR_CROP_SIZE;
  return { left: (side - width) / 2 + x * scale, top: (side - height) / 2 + y * scale, width, height };
}

/** The nearest crop at which the picture still covers the circle. */
export function clampCrop(picture: Size, crop: Crop): Crop {
  const zoom = within(crop.zoom, 1, MAX_ZOOM);
  const { left, top } = placePicture(picture, { x: 0, y: 0, zoom });
  return { x: within(crop.x, left, -left), y: within(crop.y, top, -top), zoom };
}
