import type { Group, LOD } from "three";
import type { Steps } from "../../../core/steps";
import { ringCorners } from "../../mesh/solids";
import { ModernCell } from "../atlas/modernCells";
import { AtlasMeshBuilder, modernCellSpec } from "../mesh/atlasMeshBuilder";
import { builderMesh, type DetailLevel, namedGroup, twoLevelLod } from "../mesh/atlasMeshes";
import { roundApron } from "./apron";
import { warningLight, warningLights } from "./landmarkLights";
import { gravel, paint, panels } from "./surfaces";

const shaft = 0xd5d3cc;
const concrete = 0xbebcb5;
const white = 0xf2f2ee;
const red = 0xc8342b;
const metal = 0xc2c6c9;

const beton = modernCellSpec(ModernCell.BETON, 3, 4);
const lobby = modernCellSpec(ModernCell.CURTAIN, 1.5, 4.2);
const roofSheet = modernCellSpec(ModernCell.BLECH, 3);

type Profile = readonly (readonly [radius: number, y: number])[];

const shaftProfile: Profile = [
  [9.2, 8],
  [8.4, 40],
  [7.4, 80],
  [6.4, 120],
  [5.7, 150],
  [5.4, 158],
];
const upperProfile: Profile = [
  [5, 184.2],
  [4.6, 200],
  [4.3, 214],
];
const upperRing: Profile = [
  [4.7, 194],
  [7.4, 196],
  [7.4, 197.4],
  [4.65, 197.4],
];

const [mastFootM, mastTopM, mastSections] = [214.6, 264.6, 7];

/**
 * Parts of the tower's pod from the bottom up: the cone, the restaurant with its gallery, the floor above with a
 * gallery of its own, machines, and the roof.
 */
const pod: readonly { to: readonly [radius: number, y: number]; color: number; t: typeof beton }[] = [
  { to: [17, 166], color: concrete, t: beton },
  { to: [17.6, 170.2], color: 0xffffff, t: modernCellSpec(ModernCell.CURTAIN, 1.5, 4.2, [0, 166, 0]) },
  { to: [19.6, 170.2], color: white, t: paint },
  { to: [19.6, 171.2], color: white, t: paint },
  { to: [17.2, 171.2], color: white, t: paint },
  { to: [17.9, 175.6], color: 0xffffff, t: modernCellSpec(ModernCell.CURTAIN, 1.5, 4.4, [0, 171.2, 0]) },
  { to: [18.6, 175.6], color: white, t: paint },
  { to: [18.6, 176.7], color: white, t: paint },
  { to: [18, 176.7], color: white, t: paint },
  { to: [16.6, 181], color: metal, t: modernCellSpec(ModernCell.METALL, 2.4, 1.1, [0, 176.7, 0]) },
  { to: [17.1, 181.2], color: white, t: paint },
  { to: [17.1, 182], color: white, t: paint },
  { to: [15.2, 182.4], color: white, t: paint },
  { to: [5, 184.2], color: 0xa8aaa8, t: roofSheet },
];
const podProfile: Profile = [[5.4, 158], ...pod.map(({ to }) => to)];

/** The television tower, 265 m high. */
export function coloniusTower(farM = 900): Steps<LOD> {
  return twoLevelLod("city-colonius", buildColoniusTower, farM);
}

export function* buildColoniusTower(detail: DetailLevel): Steps<Group> {
  const isHigh = detail === "high";
  const builder = new AtlasMeshBuilder(5100);
  entrance(builder, isHigh);
  yield;
  const sides = isHigh ? 24 : 12;
  const wears =
    (color: number, t = beton) =>
    () => ({ color, t });
  builder.lathe(0, 0, shaftProfile, sides, wears(shaft));
  for (const y of [124, 136]) platform(builder, y, sides, isHigh);
  builder.lathe(0, 0, podProfile, isHigh ? 32 : 12, (segment) => pod[segment]);
  if (isHigh) builder.prism(0, 0, 171.2, 172.3, 19.4, 19.4, 32, metal, panels, { top: null });
  builder.lathe(0, 0, upperProfile, sides, wears(shaft));
  builder.lathe(0, 0, upperRing, sides, wears(concrete));
  builder.lathe(
    0,
    0,
    [
      [4.3, 214],
      [2, mastFootM],
      [0, mastFootM],
    ],
    sides,
    wears(white, paint),
  );
  yield;
  stays(builder, isHigh);
  mast(builder, isHigh);
  const lightM = isHigh ? 0.45 : 1.3;
  warningLight(builder, 0, 265.5, 0, lightM);
  for (const [y, radius] of [
    [240, 1.2],
    [214.9, 3.8],
    [100, 7],
    [52, 8.3],
  ] as const)
    warningLights(builder, 4, radius, y, lightM);
  warningLights(builder, 6, 16.4, 182.6, lightM);
  yield;
  const name = `colonius-${detail}`;
  return namedGroup(name, [builderMesh(name, builder)]);
}

function entrance(builder: AtlasMeshBuilder, isHigh: boolean): void {
  const sides = isHigh ? 16 : 8;
  roundApron(
    builder,
    ringCorners(0, 0, 0, 31, sides).map(([x, , z]) => [x, z] as const),
  );
  builder.prism(0, 0, 0, 8.4, 24, 24, sides, 0xffffff, lobby, { top: gravel, topColor: 0x9a978f });
  const rim = ringCorners(0, 0, 8.4, 24.4, sides);
  builder.prism(0, 0, 8.4, 9.2, 24.4, 24.4, sides, metal, panels, { top: null, bottom: true });
  // The rim's inner side, which is seen across the roof.
  rim.forEach(([x, y, z], i) => {
    const [nextX, , nextZ] = rim[(i + 1) % sides];
    builder.poly(
      [
        [x, y, z],
        [nextX, y, nextZ],
        [nextX, 9.2, nextZ],
        [x, 9.2, z],
      ],
      metal,
      panels,
      { inside: [2 * x, y, 2 * z] },
    );
  });
  if (!isHigh) return;
  builder.box(22, 3.6, -6, 29, 4, 6, metal, panels, { skip: [] });
  for (const z of [-5.4, 5.4]) builder.tube([28.4, 0, z], [28.4, 3.6, z], 0.18, 8, metal, paint);
}

/** A platform for aerials around the shaft. */
function platform(builder: AtlasMeshBuilder, y: number, sides: number, isHigh: boolean): void {
  const inner = 6.45 - 0.025 * (y - 120);
  builder.lathe(
    0,
    0,
    [
      [inner, y - 3],
      [10.5, y],
      [10.5, y + 1.6],
      [inner, y + 1.6],
    ],
    sides,
    () => ({ color: concrete, t: beton }),
  );
  if (isHigh) builder.prism(0, 0, y + 1.6, y + 2.7, 10.3, 10.3, sides, metal, panels, { top: null });
}

/** Struts that hold the upper shaft on the pod's rim. */
function stays(builder: AtlasMeshBuilder, isHigh: boolean): void {
  const count = isHigh ? 16 : 8;
  for (let k = 0; k < count; k++) {
    const angle = ((k + 0.5) * 2 * Math.PI) / count;
    const at = (radius: number, y: number) => [Math.cos(angle) * radius, y, Math.sin(angle) * radius] as const;
    if (isHigh) builder.tube(at(4.75, 205), at(16.6, 181.8), 0.2, 5, white, paint);
    else builder.beam(at(4.75, 205), at(16.6, 181.8), 0.5, 0.5, white, paint);
  }
  if (isHigh) builder.prism(0, 0, 203.6, 206.2, 4.6, 5.3, 24, white, paint, { bottom: true });
}

function mast(builder: AtlasMeshBuilder, isHigh: boolean): void {
  const at = (section: number) => [
    1.75 + ((0.5 - 1.75) * section) / mastSections,
    mastFootM + ((mastTopM - mastFootM) * section) / mastSections,
  ];
  for (let k = 0; k < mastSections; k++) {
    const [[r0, y0], [r1, y1]] = [at(k), at(k + 1)];
    builder.prism(0, 0, y0, y1, r0, r1, isHigh ? 12 : 8, k % 2 ? white : red, paint, {
      top: k === mastSections - 1 ? paint : null,
    });
  }
  builder.tube([0, mastTopM, 0], [0, 265.4, 0], isHigh ? 0.18 : 0.25, 6, white, paint);
  if (!isHigh) return;
  for (const y of [218, 226]) {
    for (let k = 0; k < 3; k++) {
      const angle = (k * 2 * Math.PI) / 3;
      builder
        .frame(Math.cos(angle) * 1.9, y, -Math.sin(angle) * 1.9, angle)
        .box(-0.4, 0, -0.4, 0.4, 5, 0.4, 0xe8e8e4, paint, { skip: [] });
    }
  }
  builder.frame().prism(0, 0, 216.6, 217.2, 1.6, 2.9, 12, white, paint, { bottom: true });
}
