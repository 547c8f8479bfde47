import { clamp, finiteOr } from "../../core/numbers";

/** Draws a wedge that rises or falls like the road. It gets no steeper beyond 15 %. */
export function GradeWedge({ gradePct }: { gradePct: number }) {
  const steepness = clamp(finiteOr(gradePct, 0) / 15, -1, 1);
  return (
    <svg className="w-wedge" viewBox="0 0 32 20" aria-hidden="true">
      <path className="rise" d={`M2 18H30L${steepness < 0 ? 2 : 30} ${(18 - 14 * Math.abs(steepness)).toFixed(1)}Z`} />
      <path d="M1 18.5H31" />
    </svg>
  );
}
