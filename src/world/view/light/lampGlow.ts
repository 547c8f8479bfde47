import { smoothStep } from "../../../core/easing";
import type { ThemeId } from "../../records";

const leastGlow: Partial<Record<ThemeId, number>> = { vineyard: 0.3 };

/**
 * Brightness of street lamps, 0 to 1: they come on as daylight fades. In themes with a `leastGlow`, they are never off.
 */
export function lampGlow(daylight: number, theme: ThemeId): number {
  return Math.max(1 - smoothStep(0.2, 0.7, daylight), leastGlow[theme] ?? 0);
}
