/**
 * Keeps a parameter at its present value, which it returns. Cancelling only the changes to come would cut off a ramp in
 * progress, and that clicks.
 */
export function holdLevel(param: AudioParam, nowS: number): number {
  const level = param.value;
  param.cancelScheduledValues(0);
  param.setValueAtTime(level, nowS);
  return level;
}
