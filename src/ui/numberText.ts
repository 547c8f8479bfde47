import { clamp } from "../core/numbers";

export interface Bounds {
  min: number;
  max: number;
}

/** Reads "72,5" as well as "72.5". */
export function parseNumberText(text: string): number | undefined {
  const plain = text.trim().replace(",", ".");
  const value = plain === "" ? NaN : Number(plain);
  return Number.isFinite(value) ? value : undefined;
}

export function parseClamped(text: string, { min, max }: Bounds): number | undefined {
  const value = parseNumberText(text);
  return value === undefined ? undefined : clamp(value, min, max);
}

export function parseInBounds(text: string, { min, max }: Bounds): number | undefined {
  const value = parseNumberText(text);
  return value !== undefined && min <= value && value <= max ? value : undefined;
}
