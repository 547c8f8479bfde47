import { chance } from "../kit/chance";
import { addBlade } from "../kit/growth/blades";
import { addFlower } from "../kit/growth/flower";
import { emptyMesh, joined, shaded, tube } from "../kit/mesh";
import type { Part } from "../kit/model";
import { type Point, unit } from "../kit/vectors";

/** Three stalks with broad leaves, their heads turned to the front. */
export function sunflowers(name: string): Part[] {
  const draw = chance(name);
  const [leaves, heads] = [emptyMesh(), emptyMesh()];
  const stalks = (
    [
      [0, 0, 1.85],
      [0.3, 0.12, 1.55],
      [-0.26, 0.18, 1.35],
    ] as const
  ).map(([x, z, heightM]) => {
    for (let i = 0; i < 6; i++) {
      addBlade(leaves, {
        from: [x, heightM * (0.2 + 0.12 * i), z],
        heading: i * 2.4 + draw.between(-0.4, 0.4),
        lengthM: 0.42 - 0.03 * i,
        halfM: 0.13,
        rise: 0.6,
        bend: 1.5,
        segments: 3,
        widest: 0.4,
        shades: [0.35, 0.8],
      });
    }
    const top: Point = [x + draw.between(-0.05, 0.05), heightM, z + 0.05];
    addFlower(heads, top, unit([draw.between(-0.25, 0.25), 0.25, 1]), { sizeM: 0.42, petals: 14, heart: 0.55 });
    return tube([[x, 0, z], [x, heightM * 0.6, z], top], [0.025, 0.02, 0.015], 3);
  });
  return [
    {
      material: "leaves",
      mesh: joined(
        leaves,
        shaded(joined(...stalks), () => 0.5),
      ),
      paint: { ramp: [0x2e4a1a, 0x57802e, 0x8aa848] },
    },
    { material: "leaves_bluete", mesh: heads, paint: { ramp: [0x3a2412, 0xe8a818, 0xffd036] } },
  ];
}
