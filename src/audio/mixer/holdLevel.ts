/** Lets a parameter stay where it is now, and gives that value. Whoever only takes back what is still to come cuts off the rise it is in, and that clicks. */
export function holdLevel(param: AudioParam, nowS: number): number {
  const level = param.value;
  param.cancelScheduledValues(0);
  param.setValueAtTime(level, nowS);
  return level;
}
