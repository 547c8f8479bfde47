import { lerp, smoothUnit } from "../../core/easing";

/** Cuts a height into steps that rise over the last `width` of each; `strength` 0 leaves it as it is. */
export function terrace(height: number, step: number, width: number, strength = 1): number {
  const steps = height / step;
  const whole = Math.floor(steps);
  const part = steps - whole;
  return (whole + lerp(part, smoothUnit((part - (1 - width)) / width), strength)) * step;
}

/** The lower of two surfaces, joined without a crease where they differ by less than `blend`. */
export function smoothMin(a: number, b: number, blend: number): number {
  const near = Math.max(blend - Math.abs(a - b), 0) / blend;
  return Math.min(a, b) - (near * near * blend) / 4;
}
