import { BoxGeometry } from "three";
import { smoothStep } from "../../../src/core/easing";
import { clamp } from "../../../src/core/numbers";
import { type Box, divided, joined, type Mesh, meshOf, pointOf, shaded } from "../kit/mesh";
import type { Model, Part } from "../kit/model";
import { noise3 } from "../kit/noise";
import { polygonised } from "../kit/polygonised";
import type { Ramp } from "../kit/ramp";
import { blended, common, type Shape } from "../kit/shapes";
import { type Point, times, unit } from "../kit/vectors";
import { openEyes } from "../riders/body/eyes";
import { onFace } from "../riders/body/faceSheet";
import { type Form, joints } from "../riders/body/form";
import { head, neck } from "../riders/body/head";
import { hands } from "../riders/body/limbs";
import type { Bone, Weights } from "../kit/skeleton";
import { hipWeights, personBones, personWeights } from "./bones";
import { personClips } from "./clips";
import { clothes } from "./clothes";
import { capRim, capShape, belowHair, combedHair, hairShape, hatShape, tiedHair } from "./hair";
import type { PersonLook } from "./looks";

/** Height in metres of people before they are scaled, with their hair. Their heads sit lower than those of riders. */
export const bodyM = 1.795;

/** A passer-by with a simple form for the distance; both move with one skeleton. */
export function person(name: string, look: PersonLook): Model {
  const [full, low] = [dressed(name, look, 1), dressed(`${name}_simple`, look, 0.22, clipsOfPasserBy, true)];
  return { ...full, meshes: [...full.meshes, ...low.meshes.map((mesh) => ({ ...mesh, below: `${name}_low` }))] };
}

const clipsOfPasserBy = (bones: readonly Bone[], { bearing }: PersonLook) => personClips(bones, bearing);

/**
 * Builds somebody with the given share of a passer-by's triangles. With few, eyes are two dark spots, if any. Clothes
 * have `finer` times as many triangles, for callers who pose the figure first and simplify it then.
 */
export function dressed(
  name: string,
  look: PersonLook,
  share: number,
  clipsOf = clipsOfPasserBy,
  hasSpots = false,
  finer = 1,
): Model {
  const hanging: Form = {
    isFemale: look.isFemale,
    girth: look.girth,
    age: look.age,
    armsDown: 0.8,
    sunkM: look.isFemale ? 0.034 : 0.03,
    legsApart: 0.015,
    openHands: look.openHands ?? 0.25,
  };
  // An arm that is up all the time grows upwards: skin that had to follow it from the hips would span between elbow and
  // waist.
  const raised: Form = {
    ...hanging,
    armsDown: look.raises === "both" ? -0.85 : -0.1,
    sunkM: look.isFemale ? 0.03 : 0.022,
  };
  const forms: Sides<Form> = [look.raises === "both" ? raised : hanging, look.raises ? raised : hanging];
  const slimmer = narrowed(look.isChild ? 0.05 : look.isFemale ? 0.034 : 0.02);
  const narrower = look.isChild ? (place: Point) => shortLegged(slimmer(place)) : slimmer;
  const [left, right] = forms.map((form) => personBones(form));
  const wide = left.map((bone, i) => (bone.name.endsWith("_r") ? right[i] : bone));
  const bones = wide.map((bone) => ({ ...bone, at: narrower(bone.at) }));
  const scale = look.heightM / bodyM;
  const parts = personParts(forms, look, share, hasSpots, finer).map((part) => ({
    ...part,
    skin: weightsOf(part, look, wide),
    mesh: { ...part.mesh, positions: mapPoints(part.mesh.positions, (place) => times(narrower(place), scale)) },
  }));
  return {
    meshes: [{ name, parts }],
    skeleton: bones.map((bone) => ({ ...bone, at: [bone.at[0] * scale, bone.at[1] * scale, bone.at[2] * scale] })),
    clips: clipsOf(bones, look).map((clip) => ({
      ...clip,
      bones: Object.fromEntries(
        Object.entries(clip.bones).map(([bone, moves]) => [
          bone,
          { ...moves, translation: moves.translation?.map((value) => value * scale) },
        ]),
      ),
    })),
  };
}

/**
 * Moves points of a rider's body so that the shoulders, with the arms that hang from them, are `byM` further in on each
 * side: riders' are broad. Shoulders also slope, and necks and faces are shorter.
 */
function narrowed(byM: number): (place: Point) => Point {
  return ([x, y, z]) => {
    const neck = smoothStep(1.47, 1.6, y);
    return [
      x * (1 + 0.04 * neck) - Math.sign(x) * byM * smoothStep(0.06, 0.19, Math.abs(x)) * smoothStep(0.6, 0.72, y),
      y -
        0.026 * smoothStep(0.05, 0.19, Math.abs(x)) * smoothStep(1.1, 1.4, y) -
        0.018 * neck -
        0.045 * Math.max(0, y - 1.6),
      z + 0.01 * neck,
    ];
  };
}

/** Children's legs are short for their height, and their bodies long. */
const shortLegged = ([x, y, z]: Point): Point => [x, y - 0.19 * Math.min(y, 0.8) * smoothStep(1.6, 0.8, y), z];

const mapPoints = (numbers: readonly number[], map: (place: Point) => Point) =>
  Array.from({ length: numbers.length / 3 }, (_, i) =>
    map([numbers[3 * i], numbers[3 * i + 1], numbers[3 * i + 2]]),
  ).flat();

function weightsOf({ material, mesh: { positions } }: Part, { legs }: PersonLook, bones: readonly Bone[]): Weights {
  if (material === "shirt" || material === "jacket") return hipWeights(positions, bones, "hem");
  return material === "trousers"
    ? hipWeights(positions, bones, legs === "skirt" ? "skirt" : "not")
    : personWeights(positions, bones);
}

/** Something for the left side of the body, at +X, and for the right one, at −X. */
type Sides<T> = readonly [left: T, right: T];

const bothSides =
  ([left, right]: Sides<Shape>): Shape =>
  (x, y, z) =>
    x > 0 ? left(x, y, z) : right(x, y, z);

function clothesOf(forms: Sides<Form>, look: PersonLook, isLow: boolean): ReturnType<typeof clothes> {
  const [left, right] = forms.map((form) => clothes(form, look, isLow));
  if (forms[0] === forms[1]) return left;
  return {
    ...left,
    shirt: bothSides([left.shirt, right.shirt]),
    ...(left.jacket && right.jacket && { jacket: bothSides([left.jacket, right.jacket]) }),
  };
}

function personParts(forms: Sides<Form>, look: PersonLook, share: number, hasSpots: boolean, finer: number): Part[] {
  const [form] = forms;
  const isLow = share < 0.3;
  /** Whether there are so few triangles that some details get simple shapes of their own. */
  const isPlain = share < 0.1;
  const surface = (shape: Shape, min: Box["min"], max: Box["max"], cell: number, triangles: number, hollowM = 0.05) =>
    polygonised(
      shape,
      { min, max },
      { cell: isLow ? cell * 1.5 : cell, triangles: Math.round(triangles * share), hollowM },
    );
  // Shades cloth. What lies below a hanging arm would be dark, but must not be once the arm is up.
  const cloth = (mesh: Mesh) =>
    shaded(
      mesh,
      ([x, y], [, up], vertex) =>
        0.1 + 0.6 * Math.max(mesh.shades[vertex], y > 0.95 && Math.abs(x) > 0.1 ? 0.8 : 0) + 0.16 * up,
    );
  const { trousers, shirt, shirtHem, jacket, hem, bareLegs, shoes } = clothesOf(forms, look, isLow);

  const face = look.isChild
    ? blended(0.02, head({ ...form, isFemale: true, girth: 1.4 }), neck({ ...form, isFemale: true, girth: 0 }))
    : blended(0.02, head(form), neck(form));
  const combed = combedHair(look, face, isLow, isPlain ? 3 : 5);
  // In the simple form, the head ends below combed hair: with few triangles the skull would come through.
  const bare: Shape = combed && isLow ? common(face, belowHair(look)) : face;
  const lowerLegs = bareLegs && surface(bareLegs, [-0.24, 0.04, -0.14], [0.24, 0.66, 0.14], 0.018, 280);
  const headEnd: Shape = (_, y, z) => Math.max((z < -0.02 ? 1.49 : 1.46) - y, look.cap ? y - capRim(z) - 0.012 : -1);
  const skin = [
    surface(common(bare, headEnd), [-0.12, 1.45, -0.14], [0.12, 1.84, 0.14], 0.0072, 1400, 0.03),
    ...forms.map((own, side) => {
      const hand = hands(own);
      const [x, y] = handAt(own);
      const middle = side === 0 ? x : -x;
      return surface(
        (px, py, pz) => hand(px, py, pz),
        [middle - 0.16, y - 0.16, -0.1],
        [middle + 0.16, y + 0.16, 0.1],
        0.0075,
        220,
        0.02,
      );
    }),
    ...(lowerLegs && !look.tights ? [lowerLegs] : []),
  ]
    .map((mesh) => shaded(mesh, (_, [, up], vertex) => clamp(0.42 + 0.2 * mesh.shades[vertex] + 0.05 * up, 0, 1)))
    .map((mesh) => (isLow ? mesh : lightBelowNose(mesh)));
  const strands = (mesh: Mesh) =>
    shaded(mesh, ([x, y, z], _, vertex) => 0.1 + 0.45 * mesh.shades[vertex] + 0.35 * noise3(x * 70, y * 12, z * 70));
  const hairOf = (shape: Shape, triangles: number) =>
    strands(surface(shape, [-0.13, 1.42, -0.19], [0.13, 1.86, 0.14], 0.0095, triangles, 0.02));
  const tied = combed && tiedHair(look);
  const hair = combed ? [combed, ...(tied ? [hairOf(tied, 110)] : [])] : [hairOf(hairShape(look, isLow), 440)];

  const part = (material: string, ramp: Ramp, ...all: Mesh[]): Part => ({
    material,
    paint: { ramp },
    mesh: joined(...all),
  });
  const shirtBox: Box = { min: [-0.62, 0.84, -0.24], max: [0.62, look.raises ? 2.05 : 1.58, 0.24] };
  const parts = [
    part("skin", look.skin, ...skin, ...(isLow ? [] : [lips(face, look)])),
    part("hair", look.hairColours, ...hair, ...(isLow ? [] : [brows(face)])),
    part(
      "shirt",
      look.shirt,
      hemmed(cloth(surface(shirt, shirtBox.min, shirtBox.max, 0.017, finer * (jacket ? 220 : 1300))), shirtHem),
    ),
    ...(jacket
      ? [
          part(
            "jacket",
            look.jacket!,
            hemmed(cloth(surface(jacket, [-0.62, 0.8, -0.24], shirtBox.max, 0.017, finer * 1300)), hem),
          ),
        ]
      : []),
    part(
      "trousers",
      look.trousers,
      cloth(surface(trousers, [-0.28, 0.03, -0.26], [0.28, 1.06, 0.24], 0.018, finer * 1000)),
    ),
    ...(lowerLegs && look.tights ? [part("legwear", look.tights, cloth(lowerLegs))] : []),
    part(
      "shoes",
      look.shoes,
      ...(isPlain
        ? simpleShoes()
        : soled(cloth(surface(shoes, [-0.18, -0.02, -0.12], [0.18, 0.13, 0.22], 0.011, 230, 0.03)), isLow)),
    ),
    ...(look.hair === "hat"
      ? [
          part(
            "felt",
            [0x1e1c18, 0x46423a, 0x6e695e],
            cloth(surface(hatShape(), [-0.14, 1.73, -0.17], [0.14, 1.86, 0.17], 0.009, 260)),
          ),
        ]
      : []),
    ...(look.cap
      ? [
          part(
            "cap",
            look.cap,
            cloth(surface(capShape(look.isFemale), [-0.13, 1.7, -0.15], [0.13, 1.86, 0.21], 0.009, 260, 0.02)),
          ),
        ]
      : []),
  ];
  if (isLow && !hasSpots) return parts;
  const seen = isLow
    ? [shaded(openEyes(face, [2, 1], isPlain ? 0.011 : 0.006), () => 0.3)]
    : [eyes(face), ...(look.smiles ? [teeth(face)] : [])];
  return [...parts, part("eyes", [0x17110e, 0x35261c, 0xe9e4de], ...seen)];
}

/** Gives a garment an even lower edge, as light as the cloth above it. */
function hemmed(mesh: Mesh, hemM: number): Mesh {
  const result = { ...mesh, positions: [...mesh.positions], normals: [...mesh.normals], shades: [...mesh.shades] };
  mesh.shades.forEach((shade, vertex) => {
    const [x, y, z] = pointOf(mesh.positions, vertex);
    if (y > hemM + 0.016 || Math.abs(x) > 0.26) return;
    const [nx, , nz] = pointOf(mesh.normals, vertex);
    result.positions[3 * vertex + 1] = hemM;
    result.normals.splice(3 * vertex, 3, ...unit([nx + 2 * x, 0, nz + 3 * z]));
    result.shades[vertex] = Math.max(shade, 0.5);
  });
  return result;
}

/** The middle of the left hand. */
function handAt({ armsDown = 0, sunkM = 0 }: Form): readonly [x: number, y: number] {
  const [[x, y], [wristX]] = [joints.upperarm, joints.hand];
  const out = wristX - x + 0.06;
  return [x - sunkM + Math.cos(armsDown) * out, y - sunkM - Math.sin(armsDown) * out];
}

/**
 * How far eyes, brows and lips stand off the skin, in metres: a little further than on riders, whose faces are finer.
 */
const raisedM = 0.0016;

/**
 * Lights the skin between nose and mouth as if from the front. The face has so few triangles that all that looks down
 * there would be one dark patch, like a moustache.
 */
function lightBelowNose(mesh: Mesh): Mesh {
  const normals = [...mesh.normals];
  const shades = mesh.shades.map((shade, vertex) => {
    const [x, y, z] = pointOf(mesh.positions, vertex);
    const share =
      0.8 *
      smoothStep(0.035, 0.02, Math.abs(x)) *
      smoothStep(1.615, 1.63, y) *
      smoothStep(1.685, 1.67, y) *
      smoothStep(0.06, 0.075, z);
    const [nx, ny, nz] = pointOf(mesh.normals, vertex);
    normals.splice(
      3 * vertex,
      3,
      ...unit([nx * (1 - 0.5 * share), ny + (Math.max(ny, 0.1) - ny) * share, nz + 0.8 * share]),
    );
    return shade + (Math.max(shade, 0.56) - shade) * share;
  });
  return { ...mesh, normals, shades };
}

/** Builds shoes for people in the distance: wedges, open below. */
function simpleShoes(): Mesh[] {
  return [1, -1].map((way) => {
    const mesh = meshOf(new BoxGeometry(0.084, 1, 0.27).translate(way * 0.122, 0.5, 0.045));
    const positions = mesh.positions.map((value, i) =>
      i % 3 === 1 ? value * (mesh.positions[i + 1] > 0 ? 0.045 : 0.11) : value,
    );
    return { ...mesh, positions, indices: mesh.indices.filter((_, i) => i < 18 || i >= 24) };
  });
}

/** Gives shoes a dark edge along the ground. */
function soled(shoes: Mesh, isLow: boolean): Mesh[] {
  if (isLow) return [shoes];
  const [sole, upper] = divided(shoes, ([, y]) => y - 0.016);
  return [shaded(sole, () => 0), upper];
}

/** Builds the eyes, whose lids cover a part of the iris. */
function eyes(face: Shape): Mesh {
  const edges = (across: number) => {
    const open = 1 - across * across;
    return [-0.0036 * open ** 0.75 + 0.0005 * across, 0.0043 * open ** 0.62 + 0.0005 * across] as const;
  };
  const sheet = onFace(face, { x: 0.0318, y: 1.6962, halfWidth: 0.0128, edges, raisedM }, [10, 2]);
  return shaded(sheet, ([x, y]) => (Math.hypot(Math.abs(x) - 0.0318, (y - 1.697) * 0.5) < 0.0056 ? 0.2 : 0.8));
}

/** Builds the eyebrows: thin arches, level at the nose. */
function brows(face: Shape): Mesh {
  const edges = (across: number) => {
    const middle = 0.003 * (1 - (across - 0.1) ** 2) - 0.0012 * across;
    return [middle - 0.0012, middle + 0.0016 - 0.0012 * across] as const;
  };
  return shaded(onFace(face, { x: 0.033, y: 1.7135, halfWidth: 0.0175, edges, raisedM }, [4, 1]), () => 0.4);
}

/** Builds the upper teeth: a light row between smiling lips. */
function teeth(face: Shape): Mesh {
  const edges = (across: number) => {
    const outwards = ((across + 1) / 2) ** 2;
    return [0.0052 * outwards - 0.0038 * (1 - outwards), 0.0052 * outwards + 0.0022 * (1 - outwards)] as const;
  };
  return shaded(
    onFace(face, { x: 0.0098, y: 1.6365, halfWidth: 0.0098, edges, raisedM: 3 * raisedM }, [3, 1]),
    () => 0.9,
  );
}

/** Builds lips whose corners rise a little, and more in a smile. */
function lips(face: Shape, { isFemale, isChild, smiles }: PersonLook): Mesh {
  const [halfWidth, riseM] = smiles ? [0.0145, 0.0075] : [0.0128, 0.0032];
  const edges = (across: number) => {
    const outwards = ((across + 1) / 2) ** 2;
    return [
      riseM * outwards - 0.0068 * Math.max(0, 1 - outwards),
      riseM * outwards + 0.005 * Math.max(0, 1 - outwards),
    ] as const;
  };
  const sheet = onFace(face, { x: halfWidth, y: 1.6365, halfWidth, edges, raisedM: 2 * raisedM }, [4, 2]);
  return shaded(sheet, () => (isFemale && !isChild ? 0.26 : 0.34));
}
