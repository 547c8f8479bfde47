import { BoxGeometry, CatmullRomCurve3, MathUtils, Vector3 } from "three";
import { linearColour } from "../../../core/colour";
import { helmetShellPoint } from "../figure/helmetShell";
import { sweepRect } from "./sweeps";
import type { TriBuilder } from "./triBuilder";

const [webbing, divider, dividerCap, buckle, clasp] = [0x202328, 0x6b7078, 0x2a2d33, 0x17191c, 0x3a3e45].map(
  linearColour,
);

/** Builds straps that run from the shell past the ears to a buckle under the chin. */
export function buildHelmetStraps(builder: TriBuilder, head: Vector3): void {
  const at = (x: number, y: number, z: number) => new Vector3(x, y, z).add(head);
  const block = (width: number, height: number, depth: number, { x, y, z }: Vector3, colour: typeof webbing) =>
    builder.addGeometry(new BoxGeometry(width, height, depth).translate(x, y, z), colour);
  for (const s of [1, -1]) {
    const anchor = (elevation: number) =>
      helmetShellPoint(s * 72 * MathUtils.DEG2RAD, elevation * MathUtils.DEG2RAD, 0.93, head);
    const junction = at(s * 0.079, -0.084, 0.004);
    for (const line of [
      [anchor(32), at(s * 0.085, -0.04, 0.01), junction],
      [anchor(-60), at(s * 0.084, -0.045, -0.025), junction],
      [junction, at(s * 0.056, -0.114, 0.03), at(s * 0.026, -0.131, 0.046), at(0, -0.134, 0.05)],
    ]) {
      const points = new CatmullRomCurve3(line).getPoints(6);
      const up = points.map(({ x, z }) => new Vector3(x - head.x, 0, z - head.z - 0.01).normalize());
      sweepRect(builder, points, { up, width: 0.011, height: 0.0016, colour: webbing, isOpen: true });
    }
    block(0.007, 0.018, 0.013, junction.clone().add(new Vector3(s * 0.002, 0, 0)), divider);
    block(0.008, 0.003, 0.014, junction.clone().add(new Vector3(s * 0.0025, 0.004, 0)), dividerCap);
  }
  block(0.024, 0.009, 0.016, at(0.006, -0.135, 0.052), buckle);
  block(0.014, 0.006, 0.012, at(-0.012, -0.135, 0.052), clasp);
}
