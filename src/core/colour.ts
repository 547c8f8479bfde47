import { lerp } from "./easing";
import { clamp } from "./numbers";

/** Red, green and blue in linear light, not sRGB: what shaders, vertex colours and blending work with. */
export type LinearColour = [red: number, green: number, blue: number];

/** Converts one channel, 0 to 1. */
export function srgbToLinear(channel: number): number {
  return channel <= 0.04045 ? channel / 12.92 : ((channel + 0.055) / 1.055) ** 2.4;
}

export function linearToSrgb(channel: number): number {
  return channel <= 0.0031308 ? channel * 12.92 : 1.055 * channel ** (1 / 2.4) - 0.055;
}

/** Takes a colour as 0xRRGGBB. */
export function linearColour(hex: number): LinearColour {
  return [hex >> 16, hex >> 8, hex].map((channel) => srgbToLinear((channel & 255) / 255)) as LinearColour;
}

/** Converts to sRGB as 0xRRGGBB. Channels brighter than a screen can show are cut off. */
export function hexColour(colour: Readonly<LinearColour>): number {
  return colour.reduce((hex, channel) => (hex << 8) | Math.round(255 * linearToSrgb(clamp(channel, 0, 1))), 0);
}

export function mixColours(a: Readonly<LinearColour>, b: Readonly<LinearColour>, share: number): LinearColour {
  return a.map((channel, i) => lerp(channel, b[i], share)) as LinearColour;
}

export function scaleColour(colour: Readonly<LinearColour>, factor: number): LinearColour {
  return colour.map((channel) => channel * factor) as LinearColour;
}

/** How bright the eye sees a linear colour, 0 to 1. */
export function luminance([red, green, blue]: Readonly<LinearColour>): number {
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}
