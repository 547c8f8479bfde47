import { clamp } from "../../core/numbers";

/** `min` and `max` may be infinite: then there is no bound. */
export interface NumberBounds {
  min: number;
  max: number;
  step: number;
}

const stepSize = ({ step }: NumberBounds) => (step > 0 && Number.isFinite(step) ? step : 1);

/** How many steps a page key or gear button takes at once. */
export function bigStep(bounds: NumberBounds): number {
  const span = bounds.max - bounds.min;
  return Number.isFinite(span) ? Math.max(1, Math.min(10, Math.floor(span / stepSize(bounds) / 4))) : 10;
}

/**
 * The value some steps further. One that lies between two steps first goes to the next step in the direction of travel.
 */
export function stepNumber(value: number, bounds: NumberBounds, steps: number): number {
  const size = stepSize(bounds);
  const base = Number.isFinite(bounds.min) ? bounds.min : 0;
  const position = ((Number.isFinite(value) ? value : base) - base) / size;
  const almost = 0.000001;
  const target =
    steps > 0
      ? Math.floor(position + almost) + steps
      : steps < 0
        ? Math.ceil(position - almost) + steps
        : Math.round(position);
  const bounded = clamp(base + target * size, bounds.min, bounds.max);
  return Number(bounded.toFixed(Math.min(10, Math.max(decimals(size), decimals(base)))));
}

function decimals(value: number): number {
  const text = String(value);
  const [, tiny] = text.split("e-");
  return tiny ? Number(tiny) : (text.split(".")[1]?.length ?? 0);
}
