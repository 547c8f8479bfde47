import { Bone, type BufferGeometry, MeshStandardMaterial, Vector3 } from "three";
import { expect, it } from "vitest";
import { riderBodies } from "../../../../tests/tools/riderBodies";
import { kitCut } from "../body/kitCut";
import { headBackAt } from "../body/headBack";
import { kitLook } from "../kitColors";
import { defaultLook } from "../looks";
import { RiderRig } from "../rig/riderRig";
import { buildGear } from "./buildGear";
import { buildHair } from "./buildHair";
import { buildShoe } from "./buildShoe";
import { headFits } from "./headFits";
import { helmetGrid, inVent, ventWarp } from "./helmetGrid";
import { buildKitTrims } from "./kitTrims";
import { Outfit, type OutfitOptions } from "./outfit";
import { TriBuilder } from "./triBuilder";
import { TriRaycaster } from "./triRaycaster";

const head = new Vector3(0, 1.7, 0);
const kit = kitLook(defaultLook);
const men = await riderBodies();
const bodies = { m: men, w: men.female! };

const places = ({ attributes: { position } }: BufferGeometry) =>
  Array.from({ length: position.count }, (_, i) => new Vector3().fromBufferAttribute(position, i));

it("cuts fine helmets into 28 × 31 cells with tapering vents, coarse ones into 8 × 10", () => {
  expect(
    [true, false].map(helmetGrid).map(({ laterals, elevations }) => [laterals.length - 1, elevations.length - 1]),
  ).toEqual([
    [28, 31],
    [8, 10],
  ]);
  expect(
    [
      [10, 0],
      [-10, 0],
      [10, -15],
      [18, 0],
      [10, 61],
      [60, 0],
      [60, -11],
    ].map(([lateral, elevation]) => inVent(lateral, elevation)),
  ).toEqual([true, true, false, false, false, true, false]);
  // From its middle to its ends a vent narrows to 30 %.
  expect([ventWarp(15, 20), ventWarp(-15, 60), ventWarp(15, -15), ventWarp(18, 20)]).toEqual(
    [15, -11.5, 11.5, 18].map((lateral) => expect.closeTo(lateral, 6)),
  );
});

it("turns every triangle towards the side that its normals face", () => {
  const gear = buildGear(kit, {
    figure: "w",
    isHigh: true,
    anchors: { head, headBack: men.back, helmetFit: headFits.w.helmet, glassesFit: headFits.w.glasses },
    hair: "braid",
  });
  const shoe = buildShoe(kit, new Vector3(0.1, 0.09, 0), new Vector3(0.1, 0.03, 0.12), kitCut.m, true);
  for (const geometry of [gear.head, gear.lens, gear.hair!.geo, shoe]) {
    const { position, normal, color } = geometry.attributes;
    expect([position.count > 0, color.itemSize]).toEqual([true, 4]);
    let wrong = 0;
    const corner = (at: typeof position, i: number) => new Vector3().fromBufferAttribute(at, i);
    for (let i = 0; i < position.count; i += 3) {
      const face = corner(position, i + 1)
        .sub(corner(position, i))
        .cross(corner(position, i + 2).sub(corner(position, i)));
      const towards = corner(normal, i)
        .add(corner(normal, i + 1))
        .add(corner(normal, i + 2));
      if (face.dot(towards) < -1e-12 || !Number.isFinite(towards.length())) wrong++;
    }
    expect(wrong).toBe(0);
  }
});

it("leaves out of coarse gear what is smaller than a finger, and of nobody's head what isn't asked for", () => {
  const wear = (isHigh: boolean, options: object) =>
    buildGear(kit, { figure: "m", isHigh, anchors: { head, headBack: undefined }, ...options });
  const triangles = ({ attributes: { position } }: BufferGeometry) => position.count / 3;
  expect(triangles(wear(false, { straps: true, glasses: false }).head)).toBe(
    triangles(wear(false, { straps: false, glasses: false }).head),
  );
  expect(triangles(wear(true, {}).head)).toBeGreaterThan(3000);
  expect(triangles(wear(false, {}).head)).toBeLessThan(700);
  // Under a helmet from a model only one's own rider needs straps.
  expect([true, false].map((isHigh) => triangles(wear(isHigh, { headgear: false }).head) > 0)).toEqual([true, false]);
  expect(triangles(wear(true, { headgear: false }).lens)).toBe(0);
  expect(["short", "none", "mohawk"].map((hair) => wear(true, { hair }).hair)).toEqual([
    undefined,
    undefined,
    undefined,
  ]);
});

it.each(["m", "w"] as const)("lets a tail hang behind the nape of %s, without touching it", (figure) => {
  const { back, frame } = bodies[figure];
  const { geo, pivot, swing } = buildHair("ponytail", frame.head, { colour: 0, tie: 0, isHigh: true, back })!;
  expect(swing).toBe(true);
  expect(pivot.z - frame.head.z).toBeCloseTo(headBackAt(back, -0.06) - 0.004, 6);
  // On a rider, a tail never hangs further down than this.
  geo
    .translate(...pivot.clone().negate().toArray())
    .rotateX(0.75)
    .translate(...pivot.toArray());
  const gaps = places(geo)
    .filter(({ y }) => y < frame.head.y - 0.09)
    .map(({ y, z }) => headBackAt(back, y - frame.head.y) + frame.head.z - z);
  expect(Math.min(...gaps)).toBeGreaterThan(0);
});

it("stands shoes on the ground, on the side of their ankle, the fine ones on a cleat", () => {
  const shoe = (x: number, isHigh: boolean) =>
    buildShoe(kit, new Vector3(x, 0.09, 0), new Vector3(x, 0.03, 0.12), kitCut.m, isHigh).boundingBox!;
  expect([shoe(0.1, false).min.y, shoe(0.1, true).min.y]).toEqual([0, -0.009].map((y) => expect.closeTo(y, 6)));
  const { min, max } = shoe(0.1, false);
  expect(max.z - min.z).toBeCloseTo(kitCut.m.shoeLen + 0.006, 3);
  expect(shoe(-0.1, false).max.x).toBeCloseTo(-min.x, 6);
  // With its ankle in the middle, it is a left shoe.
  expect(shoe(0, false).max.x - 0.01).toBeGreaterThan(-shoe(0, false).min.x);
});

it.each(["m", "w"] as const)("lays zip and pockets on the skin of %s and lets them move with it", (figure) => {
  const {
    hd: {
      canon,
      geos: [{ index, attributes }],
    },
  } = bodies[figure];
  const body = {
    positions: canon,
    index: index!.array,
    skinIndex: attributes.skinIndex,
    skinWeight: attributes.skinWeight,
  };
  const trims = buildKitTrims(body, kit, kitCut[figure], true)!;
  const rays = new TriRaycaster(canon, index!.array);
  for (const { x, y, z } of places(trims)) {
    const side = Math.sign(z);
    const skin = rays.hit(new Vector3(x, y, 0.4 * side), new Vector3(0, 0, -side));
    expect(Math.abs(z - skin!.point.z)).toBeLessThan(0.02);
  }
  const { skinWeight } = trims.attributes;
  expect([0, 1, 2, 3].reduce((sum, k) => sum + skinWeight.getComponent(0, k), 0)).toBeCloseTo(1, 2);
  expect(buildKitTrims(body, kit, kitCut[figure], false)).toBeUndefined();
});

it("takes over other geometries with their own colours or one for all", () => {
  const part = new TriBuilder();
  part.tri(
    [new Vector3(), new Vector3(1, 0, 0), new Vector3(0, 1, 0)],
    [0, 1, 2].map(() => new Vector3(0, 0, -1)) as [Vector3, Vector3, Vector3],
    [1, 0.5, 0],
  );
  const whole = new TriBuilder();
  whole.addGeometry(part.build());
  whole.addGeometry(part.build(), [0, 0, 1]);
  whole.append(part);
  expect([whole.triangles, [0, 9, 18].map((at) => whole.colours.slice(at, at + 3))]).toEqual([
    3,
    [
      [1, 0.5, 0],
      [0, 0, 1],
      [1, 0.5, 0],
    ],
  ]);
});

it("hangs all gear on a body as one mesh; only one's own glass and trims stay apart, and a tail swings", () => {
  const dress = (options: Partial<OutfitOptions>) => {
    const rig = new RiderRig(men, { material: new MeshStandardMaterial(), isFine: options.isOwn ?? false });
    const outfit = new Outfit(rig, men, kit, { figure: "m", ...options });
    const shapes = rig.object.children.length;
    outfit.dispose();
    rig.dispose();
    return { shapes, tail: outfit.tail };
  };
  expect([{}, { isOwn: true }, { ghost: new MeshStandardMaterial() }].map((options) => dress(options).shapes)).toEqual([
    2, 4, 2,
  ]);
  expect([dress({ hair: "ponytail" }).tail, dress({ hair: "bun" }).tail]).toEqual([expect.any(Bone), undefined]);
});
