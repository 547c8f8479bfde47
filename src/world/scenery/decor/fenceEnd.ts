import { CylinderGeometry } from "three";
import { surfaceKinds } from "../../files/models/surfaceKinds";
import { addStill, localFrame, paintGeometry } from "../eggs/eggShapes";
import { withSurface } from "../eggs/route/withSurface";
import type { SectionPlacer } from "../placement/sectionPlacer";
import type { EggSink } from "./eggSink";

/** Models of fences without posts. Pieces of all others have a post at the left end only. */
const postless = /hedge|wall/;
const postWood = /^(pfosten|zaun)$/;
const wood = 0x7c756a;
const belowM = 0.15;

/**
 * Adds the last post of a fence, whose rails would otherwise end in the air. Its last piece lies around (x, z), along
 * (cos yaw, −sin yaw).
 */
export function endFence(
  placer: SectionPlacer,
  sink: Pick<EggSink, "still" | "group">,
  name: string,
  x: number,
  z: number,
  yaw: number,
  lengthM: number,
): void {
  if (postless.test(name)) return;
  const [endX, endZ] = [x + (Math.cos(yaw) * lengthM) / 2, z - (Math.sin(yaw) * lengthM) / 2];
  const highM = placer.shelf.size(name)!.y + belowM;
  const colour =
    placer.shelf
      .model(name)
      ?.parts.find((part) => postWood.test(part.name))
      ?.color.getHex() ?? wood;
  const post = withSurface(
    paintGeometry(new CylinderGeometry(0.08, 0.095, highM, 5).translate(0, highM / 2 - belowM, 0), colour),
    surfaceKinds.holz,
  );
  addStill({ sink }, [post], localFrame(endX, placer.groundAt(endX, endZ), endZ, yaw));
}
