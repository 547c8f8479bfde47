import { lerp } from "../../../core/easing";

// These functions blend the written form 0xRRGGBB, as a painter would mix: light and shaders take linear colours
// instead.

export const hexChannels = (hex: number): [red: number, green: number, blue: number] => [
  (hex >> 16) & 255,
  (hex >> 8) & 255,
  hex & 255,
];

export const packHex = (red: number, green: number, blue: number): number =>
  (Math.round(red) << 16) | (Math.round(green) << 8) | Math.round(blue);

export function lerpHex(a: number, b: number, share: number): number {
  const to = hexChannels(b);
  const [red, green, blue] = hexChannels(a).map((channel, i) => lerp(channel, to[i], share));
  return packHex(red, green, blue);
}

export function dimHex(hex: number, factor: number): number {
  const [red, green, blue] = hexChannels(hex);
  return packHex(red * factor, green * factor, blue * factor);
}

export function desaturateHex(hex: number, share: number): number {
  const [red, green, blue] = hexChannels(hex);
  const grey = 0.299 * red + 0.587 * green + 0.114 * blue;
  return packHex(lerp(red, grey, share), lerp(green, grey, share), lerp(blue, grey, share));
}
