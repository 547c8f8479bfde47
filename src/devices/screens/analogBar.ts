/** The filled part of a bar that grows from its middle, to the right for positive values (−1 to 1). */
export function analogBarStyle(value: number): { left: string; width: string } {
  const width = Math.min(1, Math.abs(value)) * 50;
  return { left: `${value < 0 ? 50 - width : 50}%`, width: `${width}%` };
}
