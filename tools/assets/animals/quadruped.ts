import { smoothStep } from "../../../src/core/easing";
import { clamp } from "../../../src/core/numbers";
import type { AnimalClip } from "../../../src/world/scenery/catalog/animalTraits";
import { modelSpec } from "../../../src/world/scenery/catalog/modelSpec";
import { frozen } from "../kit/frozen";
import { grounded } from "../kit/grounded";
import { boxOf, divided, emptyMesh, joined, type Mesh, shaded, tube } from "../kit/mesh";
import type { Model, Part } from "../kit/model";
import { noise3 } from "../kit/noise";
import { polygonised } from "../kit/polygonised";
import type { Ramp } from "../kit/ramp";
import type { Weights } from "../kit/skeleton";
import { length, minus, plus, type Point, times } from "../kit/vectors";
import { bodyShape, curls, headOf, tailOf, udderShape } from "./body";
import { maneWeights, quadrupedBones, quadrupedWeights } from "./bones";
import { quadrupedClips } from "./clips";
import { countershade } from "./countershade";
import { earsOf } from "./ears";
import type { LegForm, QuadrupedForm } from "./form";
import { maneOf } from "./mane";

/** An animal on four legs, with the clips that the program asks for. The simple form stands still. */
export function quadruped(name: string, form: QuadrupedForm, clips: readonly AnimalClip[], isLow: boolean): Model {
  const parts = fittedParts(form, isLow);
  if (isLow || clips.length === 0) return smaller({ meshes: [{ name, parts }] }, form.enlarged);
  const skeleton = quadrupedBones(form);
  const head = skeleton.findIndex((bone) => bone.name === "head");
  // Ties horns to the head alone: antlers reach far from it, and don't bend.
  const onHead = ({ shades }: Readonly<Mesh>): Weights => ({
    joints: shades.flatMap(() => [head, 0, 0, 0]),
    weights: shades.flatMap(() => [1, 0, 0, 0]),
  });
  const coated = parts.filter(({ material }) => material.startsWith("fell")).flatMap(({ mesh }) => mesh.positions);
  const skinOf = ({ material, mesh }: Part) =>
    material === "horn"
      ? onHead(mesh)
      : material === "maehne"
        ? maneWeights(mesh.positions, coated, form)
        : quadrupedWeights(mesh.positions, form);
  return smaller(
    {
      meshes: [{ name, parts: parts.map((part) => ({ ...part, skin: skinOf(part) })) }],
      skeleton,
      clips: quadrupedClips(form, skeleton, clips),
    },
    form.enlarged,
  );
}

function smaller(model: Model, by = 1): Model {
  const shrunk = (numbers: readonly number[]) => numbers.map((value) => value / by);
  if (by === 1) return model;
  return {
    meshes: model.meshes.map((mesh) => ({
      ...mesh,
      parts: mesh.parts.map((part) => ({ ...part, mesh: { ...part.mesh, positions: shrunk(part.mesh.positions) } })),
    })),
    skeleton: model.skeleton?.map((bone) => ({ ...bone, at: times(bone.at, 1 / by) })),
    clips: model.clips?.map((clip) => ({
      ...clip,
      bones: Object.fromEntries(
        Object.entries(clip.bones).map(([name, moves]) => [
          name,
          { ...moves, ...(moves.translation && { translation: shrunk(moves.translation) }) },
        ]),
      ),
    })),
  };
}

/** An animal that stands still with its muzzle in the grass, in the size in which the program places it. */
export function grazing(name: string, form: QuadrupedForm): Model {
  const {
    meshes: [{ parts }],
  } = frozen(quadruped(name, form, ["Eat"], false), "Eat", 0.3);
  const { min, max } = boxOf(parts.map(({ mesh }) => mesh));
  const scale = (modelSpec(name)?.h ?? max[1]) / (max[1] - min[1]);
  const positions = (mesh: Readonly<Mesh>) =>
    mesh.positions.map((value, i) => (value - (i % 3 === 1 ? min[1] : 0)) * scale);
  return {
    meshes: [
      {
        name,
        parts: parts.map((part) => ({
          ...part,
          skin: undefined,
          mesh: { ...part.mesh, positions: positions(part.mesh) },
        })),
      },
    ],
  };
}

/**
 * Parts of an animal with as many triangles as it may have: the fewer there are, the more one of them sticks out as a
 * patch.
 */
function fittedParts(form: QuadrupedForm, isLow: boolean): Part[] {
  const { enlarged, horns, woolM } = form;
  const atMost = isLow ? 390 : enlarged ? 600 : 1480;
  let triangles = isLow ? 250 : enlarged ? 265 : horns?.tines ? 850 : woolM ? 1120 : 900;
  for (;;) {
    const parts = quadrupedParts(form, isLow, triangles);
    const excess = parts.reduce((sum, { mesh }) => sum + mesh.indices.length / 3, 0) - atMost;
    if (excess <= 0 || triangles <= 100) return parts;
    triangles -= Math.max(10, Math.ceil(0.8 * excess));
  }
}

function quadrupedParts(form: QuadrupedForm, isLow: boolean, triangles: number): Part[] {
  const {
    coat,
    trunk,
    head: { radii },
    udder,
    horns,
    woolM,
  } = form;
  const { at, nose } = headOf(form);
  const widest = Math.max(...trunk.map(([, , , half]) => half), 0.2) + form.ears.length;
  const highest = Math.max(...trunk.map(([, back]) => back), at(0)[1] + radii[0] + form.ears.length) + 0.1;
  const lengthM = nose[2] - trunk[0][0];
  // Thin legs would fall apart in so few triangles.
  const stout = (leg: LegForm): LegForm => ({
    ...leg,
    radii: leg.radii.map((radius) => Math.max(radius, lengthM / 50)) as [number, number, number],
  });
  const shape = bodyShape(isLow ? { ...form, fore: stout(form.fore), hind: stout(form.hind) } : form);
  const tailEnd = Math.min(...tailOf(form).map(([, , z]) => z)) - 0.1;
  const skin = polygonised(
    shape,
    {
      min: [-widest, 0.045, Math.min(tailEnd, trunk[0][0] - 0.3 * lengthM)],
      max: [widest, highest, nose[2] + 2 * radii[1]],
    },
    {
      // Keeps more triangles at the borders of patches, which are only as smooth as the triangles are small.
      bendAt: isLow || !coat.patches ? undefined : (place) => smoothStep(-0.12, 0.12, coat.patches!.at(place)),
      cell: lengthM / (isLow ? 66 : 88),
      triangles,
      hollowM: 0.08 * lengthM,
    },
  );
  // Shades the coat: light from above, dirt below, and hair that isn't combed. Less of it in the simple form, where one
  // triangle is a whole shoulder.
  const tone = countershade(form);
  const lit = shaded(skin, (place, normal, i) => {
    const [[x, y, z], [, up]] = [place, normal];
    const sides = (isLow ? 0.6 : 1) * tone(place, normal);
    const hollows = isLow ? 0.5 + 0.5 * skin.shades[i] : skin.shades[i];
    const hair = woolM ? 0.24 * (curls(place) - 0.2) : 0.2 * noise3(x * 9, y * 9, z * 9);
    return clamp(0.16 + sides + 0.38 * hollows + 0.13 * up + hair - 0.12 * Math.max(0, 1 - y / 0.35), 0, 1);
  });
  const ears = earsOf(form, isLow);
  const [hairy, bare] = divided(
    coat.ears ? lit : joined(lit, ears),
    ([x, y, z]) => radii[1] * 1.25 - Math.hypot(x, y - nose[1], z - nose[2]),
  );
  const teats = udder && !isLow ? udderShape(form) : () => 1;
  const [belly, bag] = divided(hairy, (place) => 0.012 - teats(...place));
  let coated = belly;
  const patches = [
    ...(coat.patches ? [coat.patches] : []),
    ...(coat.more?.filter(({ isFine }) => !isLow || !isFine) ?? []),
  ].map(({ ramp, at: side }, i): Part => {
    const [below, above] = divided(coated, side);
    coated = below;
    return { material: i > 0 ? `fell_fleck_${i + 1}` : "fell_fleck", paint: { ramp }, mesh: above };
  });

  const hooves = [form.fore, form.hind].flatMap(({ x, ankle: [, z] }) =>
    [1, -1].map((way): Mesh =>
      tube(
        [
          [way * x, 0, z + 0.055],
          [way * x, 0.075, z + 0.03],
        ],
        [form.hoof, form.hoof * 0.78],
        isLow ? 4 : 6,
      ),
    ),
  );
  const horn = horns
    ? [1, -1].map((way) => {
        const place = ([x, y, z]: Point) => plus([0, ...(at(0).slice(1) as [number, number])], [way * x, y, z]);
        const [points, radii] = [
          horns.points.map(place),
          horns.points.map((_, i) => horns.radius * (1 - (0.8 * i) / (horns.points.length - 1))),
        ];
        const tines =
          horns.tines
            ?.filter((_, i) => !isLow || i % 2 === 0)
            .map(([from, to]) => {
              const [root, end] = [points[from], place(to)];
              // It leaves the beam forwards, and turns up towards its end.
              const bend = plus(times(plus(root, end), 0.5), [0, -0.14 * length(minus(end, root)), 0]);
              return isLow
                ? tube([root, end], [radii[from] * 0.75, horns.radius * 0.15], 3)
                : tube([root, bend, end], [radii[from] * 0.75, radii[from] * 0.55, horns.radius * 0.15], 4);
            }) ?? [];
        const [beam, thickness] =
          horns.tines && !isLow
            ? [curved(points), curved(radii.map((radius): Point => [radius, 0, 0])).map(([radius]) => radius)]
            : [points, radii];
        return joined(tube(beam, thickness, isLow ? 3 : 5), ...tines);
      })
    : [];
  const eyes = isLow
    ? []
    : [1, -1].map((way) =>
        tube(
          [eyeAt(form, way, 0.7), eyeAt(form, way, 1.06), eyeAt(form, way, 1.1)],
          [radii[0] * 0.2, radii[0] * 0.17, 0.001],
          5,
        ),
      );

  const [snout, nostrils, curl] = form.snout && !isLow ? pigsMarks(form) : [emptyMesh(), emptyMesh(), emptyMesh()];

  const part = (material: string, ramp: Ramp, mesh: Mesh): Part => ({ material, paint: { ramp }, mesh });
  return grounded(
    [
      part("fell", coat.main, joined(coated, curl)),
      ...patches,
      part("maul", coat.muzzle, joined(bare, snout)),
      part("euter", [0x7d564a, 0xc0917f, 0xdcb5a4], bag),
      ...(coat.ears ? [part("ohr", coat.ears, ears)] : []),
      part("maehne", coat.mane ?? coat.main, maneOf(form, shape, isLow)),
      part("huf", coat.horn, joined(...hooves.map((mesh) => shaded(mesh, ([, y]) => 0.1 + 2 * y)))),
      ...(horn.length > 0
        ? [part("horn", coat.horn, joined(...horn.map((mesh) => shaded(mesh, ([, y]) => 0.6 + (y - at(0)[1])))))]
        : []),
      ...(isLow ? [] : [part("auge", [0x0d0b0a, 0x2a2220], joined(...eyes, nostrils))]),
    ].filter(({ mesh }) => mesh.indices.length > 0),
  );
}

/** One more point between any two, on a smooth line through all of them. */
function curved(points: readonly Point[]): Point[] {
  return points.flatMap((point, i) => {
    const next = points[i + 1];
    if (!next) return [point];
    const [before, after] = [points[i - 1] ?? point, points[i + 2] ?? next];
    return [point, minus(times(plus(point, next), 0.5625), times(plus(before, after), 0.0625))];
  });
}

/** The disc at the end of its snout, the nostrils in it, and the curl of its tail, if any. */
function pigsMarks(form: QuadrupedForm): [Mesh, Mesh, Mesh] {
  const { at } = headOf(form);
  const radius = form.head.radii[1];
  const [, , end] = tailOf(form);
  const disc = tube([at(0.98), at(1.17), at(1.175)], [radius * 0.9, radius * 1.02, 0.001], 8);
  const nostrils = [1, -1].map((way) => {
    const inwards = [at(1.15, 0.01), at(1.185, 0.01), at(1.186, 0.01)].map(([, y, z]): Point => [
      way * radius * 0.4,
      y,
      z,
    ]);
    return tube(inwards, [radius * 0.2, radius * 0.2, 0.001], 5);
  });
  const curl = Array.from({ length: 8 }, (_, i): Point => [
    0.035 * Math.sin(i * 1.2),
    form.tail.from[0] - 0.02 + 0.035 * Math.cos(i * 1.2),
    end[2] - 0.01 - 0.014 * i,
  ]);
  return [
    disc,
    joined(...nostrils),
    form.snout === "straight tail"
      ? emptyMesh()
      : tube(
          curl,
          curl.map((_, i) => 0.013 - 0.001 * i),
          4,
        ),
  ];
}

function eyeAt(form: QuadrupedForm, way: number, out: number): Point {
  const { radii, deep } = form.head;
  const [, y, z] = headOf(form).at(0.36, radii[0] * 0.36);
  return [((way * radii[0]) / deep) * out, y, z];
}
