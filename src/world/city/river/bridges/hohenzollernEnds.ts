import type { FacetMeshBuilder } from "../../mesh/facetMeshBuilder";
import { bridgePalette } from "./bridgePalette";
import { bridgeTower } from "./bridgeTower";
import { pierSpan } from "./hohenzollernLayout";
import type { GroundBeside } from "./siteFrame";

const { stone, trim } = bridgePalette;
const [left, right] = pierSpan;
/** Metres from the middle of a pedestal to that of the tower behind it. */
const fromTowerM = 8.5;

/** One end of the bridge: where its last arch ends, where the bridge itself does, and in which direction that lies. */
interface BridgeEnd {
  arch: number;
  end: number;
  way: -1 | 1;
}

/** The masonry beyond the arches: what holds the deck up, two pedestals and two towers. */
export function addHohenzollernEnd(
  builder: FacetMeshBuilder,
  place: BridgeEnd,
  groundAt: GroundBeside,
  water: number,
  isDetailed: boolean,
): void {
  const { arch, end, way } = place;
  const lengthM = Math.abs(end - arch);
  if (lengthM > 0.5) addAbutment(builder, Math.min(arch, end), Math.max(arch, end), groundAt, water, isDetailed);
  const footOf = (x: number, z: number) => Math.min(0, groundAt(x, z)) - 0.3;
  const x = arch + way * Math.min(4, Math.max(2.5, lengthM / 2));
  const before = x - way * fromTowerM;
  for (const z of [-10.9, 47.8]) addPedestal(builder, before, z, footOf(before, z), isDetailed);
  for (const z of [-10.5, 48.2]) bridgeTower(builder, x, z, footOf(x, z), 6.4, 21, isDetailed);
}

function addAbutment(
  builder: FacetMeshBuilder,
  x0: number,
  x1: number,
  groundAt: GroundBeside,
  water: number,
  isDetailed: boolean,
): void {
  const ground = [x0, (x0 + x1) / 2, x1].flatMap((x) => pierSpan.map((z) => groundAt(x, z)));
  const foot = Math.min(...ground, water) - 1.5;
  builder.box(x0, foot, left, x1, -0.9, right, stone, { ohneUnten: true });
  builder.box(x0 - 0.3, -0.9, left - 0.3, x1 + 0.3, -0.15, right + 0.3, trim);
  if (!isDetailed) return;
  const pilasters = Math.max(1, Math.round((x1 - x0) / 6));
  for (let k = 0; k <= pilasters; k++) {
    const x = x0 + ((x1 - x0) * k) / pilasters;
    for (const z of [left - 0.3, right + 0.3])
      builder.box(x - 0.6, foot, z - 0.25, x + 0.6, -0.9, z + 0.25, trim, { ohneUnten: true });
  }
}

/** A pedestal without a statue. */
function addPedestal(builder: FacetMeshBuilder, x: number, z: number, foot: number, isDetailed: boolean): void {
  const block = (halfX: number, halfZ: number, y0: number, y1: number, colour: number) =>
    builder.box(x - halfX, y0, z - halfZ, x + halfX, y1, z + halfZ, colour, { ohneUnten: true });
  block(3.6, 2.4, foot, 0.9, trim);
  block(3, 1.9, 0.9, 5.4, stone);
  builder.box(x - 3.35, 5.4, z - 2.2, x + 3.35, 6.1, z + 2.2, trim);
  if (isDetailed) block(2.6, 1.5, 6.1, 6.5, stone);
}
