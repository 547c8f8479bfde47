import { smoothStep } from "../../../src/core/easing";
import { personRoles } from "../../../src/world/scenery/people/personRoles";
import { lookupCatalogEntry } from "../../../src/world/scenery/catalog/sceneryCatalog";
import { frozen } from "../kit/frozen";
import { grounded } from "../kit/grounded";
import { boxOf, divided, joined, type Mesh, pointOf, shaded, triangleCount } from "../kit/mesh";
import type { Model, Part } from "../kit/model";
import { compacted, fewer } from "../kit/polygonised";
import type { Bone, Weights } from "../kit/skeleton";
import { dot, length, minus, type Point, times, unit } from "../kit/vectors";
import type { PersonLook } from "../people/looks";
import { bodyM, dressed } from "../people/person";
import { type Carried, carried, plain } from "./carried";
import { dogOnLeash, together } from "./dog";
import { spectatorClips } from "./poses";

/** Somebody who stands beside the road, out of the same bodies and clothes as those who walk there. */
export interface Spectator {
  look: PersonLook;
  /** The movement in which the still model is caught. The clip "Idle" shows it too, unless it is walking or running. */
  does: "Idle" | "Clap" | "Wave" | "Walk" | "Run" | "Sit" | "Cheer" | "Flag" | "Sign" | "Photograph" | "Kneel";
  /** The moment of that movement at which the still model is caught, 0 to 1. */
  moment: number;
  carries?: Carried;
  /**
   * Only for people whom the program never replaces by moving figures close by: those wear neither, so it would vanish.
   */
  wears?: "scarf" | "backpack";
  hasDog?: boolean;
  /** Children have larger heads for their height. */
  isChild?: boolean;
  /** Bands on the jacket that shine in the light of a lamp. */
  hasBands?: boolean;
}

const cloth = ["shirt", "jacket", "trousers"];
const joyful: readonly Spectator["does"][] = ["Clap", "Wave", "Cheer", "Flag"];

export function spectator(name: string, who: Spectator, isLow: boolean): Model {
  const { look: own, does, moment, carries, wears, hasDog = false, isChild = false, hasBands = false } = who;
  // In the simple form a jacket is closed and takes the shirt's place: otherwise the shirt would come through it.
  const look: PersonLook = {
    ...own,
    ...(isLow && own.jacket && { shirt: own.jacket, jacket: undefined }),
    isChild,
    smiles: joyful.includes(does) && !hasBands,
    ...(does === "Wave" && { raises: "right", openHands: 0.85 }),
    ...(does === "Cheer" && { raises: "both", openHands: 0.85 }),
  };
  const finer = isLow ? 6 : 1;
  const person = dressed(name, look, trianglesShare(who, isLow), spectatorClips, true, finer);
  const { meshes, skeleton = [], clips = [] } = frozen(person, does, moment);
  const hasEnds = hasLimbs(who);
  // In the simple form, cloth loses most triangles only once it is in its pose: with few of them, it would span between
  // elbow and waist.
  const posed = meshes[0].parts.map((part) =>
    isLow && cloth.includes(part.material)
      ? { ...part, mesh: fewer(part.mesh, Math.round(triangleCount(part.mesh) / finer)) }
      : part,
  );
  const body = posed
    .map((part) => ({
      ...part,
      mesh:
        part.material === "trousers" && (isLow || look.legs !== "skirt") && (isLow || does !== "Kneel")
          ? tucked(part.mesh, isLow)
          : part.mesh,
    }))
    .flatMap((part, i) =>
      hasEnds ? withoutEnds(part, person.meshes[0].parts[i].mesh, person.skeleton!, look, isLow) : [part],
    )
    .map((part) => ({ ...part, material: tinted(part.material, look) }));
  const figure = isChild ? withLargerHead(body, skeleton) : body;
  const things = [carries, wears].flatMap((what) =>
    what
      ? carried(name, what, skeleton, { topM: lookupCatalogEntry(name)!.heightM, scale: look.heightM / bodyM, isLow })
      : [],
  );
  const dog = hasDog ? dogOnLeash(name, skeleton, isLow) : undefined;
  const striped =
    hasBands && !isLow
      ? figure.flatMap((part) => (part.material === "top" ? banded(part, look.heightM) : [part]))
      : figure;
  const parts = grounded(merged([...striped, ...things, ...(dog?.parts ?? [])]));
  const wanted = isLow ? [] : personRoles[name].clips;
  if (wanted.length === 0)
    return {
      meshes: [{ name, parts: parts.map((part) => ({ ...part, mesh: compacted(part.mesh), skin: undefined })) }],
    };
  // Whoever claps, waves or cheers goes on with it in "Idle"; walkers and runners stand still.
  const waiting = does === "Walk" || does === "Run" ? "Idle" : does;
  const moves = wanted.map((clip) => {
    const own = clips.find(({ name: known }) => known === (clip === "Idle" ? waiting : clip))!;
    return {
      ...together(
        own,
        dog?.clips.find(({ name: known }) => known === clip),
      ),
      name: clip,
    };
  });
  return { meshes: [{ name, parts }], skeleton: [...skeleton, ...(dog?.skeleton ?? [])], clips: moves };
}

/**
 * Whether forearms and calves are parts of their own. People with other extras do without: a model has at most eight
 * materials.
 */
const hasLimbs = ({ look: { jacket, cap }, carries, hasDog, hasBands }: Spectator) =>
  !jacket && !cap && !carries && !hasDog && !hasBands;

/**
 * Share of a passer-by's triangles that body and clothes get; what somebody carries or wears besides takes the rest.
 */
function trianglesShare(who: Spectator, isLow: boolean): number {
  const { look, carries, wears, hasDog, hasBands } = who;
  const hasFewHairs = look.cap !== undefined || look.hair === "hat" || look.hair === "bald";
  if (isLow) {
    // Triangles that are left of 300 after shoes, eyes and hair.
    const left = (hasFewHairs ? 236 : 218) - (carries ? 50 : 0) - (wears ? 16 : 0) - (hasDog ? 78 : 0);
    return left / (look.legs === "skirt" ? 4420 : 4140);
  }
  const besides =
    (hasLimbs(who) ? 0.7 : 0) +
    (carries ? 1 : 0) +
    (wears ? 0.3 : 0) +
    (hasDog ? 3.6 : 0) +
    (look.cap || look.hair === "hat" ? 1 : 0) +
    (hasBands ? 2.6 : 0);
  return (look.legs === "skirt" ? 0.53 : 0.55) - 0.035 * besides;
}

/**
 * Makes sleeves on forearms, and tight trousers on calves, parts of their own, so that the program can show bare skin
 * there. `rest` is the part while the arms hang.
 */
function withoutEnds(
  part: Part,
  rest: Readonly<Mesh>,
  bones: readonly Bone[],
  { legs }: PersonLook,
  isLow: boolean,
): Part[] {
  const at = (name: string) => bones.find((bone) => bone.name === name)!.at;
  const knee = at("calf_l");
  const forearms = ["l", "r"].map((side) => ({
    elbow: at(`lowerarm_${side}`),
    way: unit(minus(at(`hand_${side}`), at(`lowerarm_${side}`))),
  }));
  const pastElbow = (place: Point) => {
    const { elbow, way } = forearms[place[0] > 0 ? 0 : 1];
    const fromElbow = minus(place, elbow);
    const along = dot(fromElbow, way);
    return length(minus(fromElbow, times(way, along))) < 0.12 ? along + 0.07 : -0.1;
  };
  const ends: Partial<Record<string, readonly [material: string, past: (place: Point) => number]>> = {
    shirt: ["sleeves", pastElbow],
    ...(legs === "tight" && { trousers: ["shins", ([, y]: Point) => knee[1] + 0.04 - y] }),
  };
  const [material, past] = ends[part.material] ?? [];
  if (!material || !past) return [part];
  const sides = rest.shades.map((_, vertex) => past(pointOf(rest.positions, vertex)));
  const halves = isLow ? sorted(part.mesh, sides) : divided(part.mesh, (_, vertex) => sides[vertex]);
  return halves.map((mesh, half) => ({
    ...part,
    material: half === 0 ? part.material : material,
    mesh,
    skin: nearestSkin(part, mesh),
  }));
}

/** Like `divided`, but every triangle stays whole. */
function sorted(mesh: Readonly<Mesh>, sides: readonly number[]): [below: Mesh, above: Mesh] {
  const isAbove = (at: number) => [0, 1, 2].reduce((sum, corner) => sum + sides[mesh.indices[at + corner]], 0) >= 0;
  const half = (wanted: boolean): Mesh => ({
    ...mesh,
    indices: mesh.indices.filter((_, i) => isAbove(i - (i % 3)) === wanted),
  });
  return [half(false), half(true)];
}

/** How much shorter the necks of children are. */
const neckM = 0.014;

/** Enlarges a child's head, more around the eyes and above them than at the chin. */
function withLargerHead(parts: readonly Part[], skeleton: readonly Bone[]): Part[] {
  const joint = skeleton.findIndex(({ name }) => name === "Head");
  const { at } = skeleton[joint];
  return parts.map((part) => {
    const { joints, weights } = part.skin!;
    const larger = part.mesh.shades.map((_, vertex) =>
      [0, 1, 2, 3].reduce(
        (sum, slot) => sum + (joints[4 * vertex + slot] === joint ? weights[4 * vertex + slot] : 0),
        0,
      ),
    );
    return {
      ...part,
      mesh: {
        ...part.mesh,
        positions: part.mesh.positions.map((value, i) => {
          const isUp = i % 3 === 1;
          const by = isUp ? 0.46 * smoothStep(-0.01, 0.11, value - at[1]) : 0.5;
          return value + ((value - at[i % 3]) * by - (isUp ? neckM : 0)) * larger[Math.floor(i / 3)];
        }),
      },
    };
  });
}

/** Two bright bands around chest and waist. */
function banded(part: Part, heightM: number): Part[] {
  const [chest, waist] = [0.7, 0.6].map((share) => share * heightM);
  const above = (mesh: Mesh, metres: number) => divided(mesh, ([, y]) => y - metres);
  let rest: Mesh = part.mesh;
  const bands = [chest, waist].map((middle) => {
    const [below, upwards] = above(rest, middle - 0.025);
    const [band, over] = above(upwards, middle + 0.025);
    rest = joined(below, over);
    return shaded(band, (_, __, vertex) => 0.82 + 0.16 * band.shades[vertex]);
  });
  const band = joined(...bands);
  return [
    { ...part, mesh: rest, skin: nearestSkin(part, rest) },
    { material: "plain", mesh: band, paint: { ramp: plain }, skin: nearestSkin(part, band) },
  ];
}

/** Each material costs a file some room, so parts of one material become one. */
function merged(parts: readonly Part[]): Part[] {
  return [...new Set(parts.map(({ material }) => material))].map((material) => {
    const same = parts.filter((part) => part.material === material);
    return {
      ...same[0],
      mesh: joined(...same.map(({ mesh }) => mesh)),
      skin: {
        joints: same.flatMap(({ skin }) => [...skin!.joints]),
        weights: same.flatMap(({ skin }) => [...skin!.weights]),
      },
    };
  });
}

/** Vertices on a cut move as their neighbours do. */
function nearestSkin({ mesh, skin }: Part, cut: Mesh): Weights {
  const result: Weights = { joints: [], weights: [] };
  cut.shades.forEach((_, vertex) => {
    const place = pointOf(cut.positions, vertex);
    const distances = mesh.shades.map((__, other) => length(minus(pointOf(mesh.positions, other), place)));
    const nearest = 4 * distances.indexOf(Math.min(...distances));
    result.joints.push(...skin!.joints.slice(nearest, nearest + 4));
    result.weights.push(...skin!.weights.slice(nearest, nearest + 4));
  });
  return result;
}

/** The program recolours parts by these names. */
function tinted(material: string, { jacket }: PersonLook): string {
  const names: Record<string, string> = {
    trousers: "bottom",
    felt: "hat",
    cap: "hat",
    eyes: "plain",
    jacket: "top",
    shirt: jacket ? "shirt" : "top",
  };
  return names[material] ?? material;
}

/** Narrows trousers towards the waist, which would otherwise come out through the shirt. */
function tucked(mesh: Readonly<Mesh>, isLow: boolean): Mesh {
  const { min, max } = boxOf([mesh]);
  const [from, to, by] = isLow ? [0.7, 0.9, 0.35] : [0.84, 0.92, 0.14];
  const narrower = mesh.positions.map((value, i) => {
    const share = smoothStep(from, to, (mesh.positions[i - (i % 3) + 1] - min[1]) / (max[1] - min[1]));
    return i % 3 === 1 ? value : value + ((min[i % 3] + max[i % 3]) / 2 - value) * by * share;
  });
  return { ...mesh, positions: narrower };
}
