import {
  type AnimationClip,
  Box3,
  BufferAttribute,
  BufferGeometry,
  DataTexture,
  DataUtils,
  Matrix4,
  NearestFilter,
  type Object3D,
  RGBAIntegerFormat,
  type Texture,
  UnsignedShortType,
  Vector3,
} from "three";
import type { Steps } from "../../../../core/steps";
import { clipFrames } from "../clips";
import type { ClipName } from "../records";
import type { PedestrianStyle } from "../styles";
import { clothPlaces } from "./clothPlaces";
import { cycleLength, type FootTrack } from "./cycleLength";
import { packNormal } from "./packedNormal";
import { type BakeLevel, partsFor, type PersonMesh, personMesh } from "./personMesh";
import { madeWaveS, Poser } from "./poser";
import { Skinning } from "./skinning";

export interface BakedClip {
  /** Its first frame among those of all clips. */
  start: number;
  frames: number;
  durS: number;
}

/** A figure with every vertex's place and normal in every frame: thousands of poses, one draw call. */
export interface BakedStyle {
  style: PedestrianStyle;
  /** Whether it holds both the full and the simple form. */
  lod: boolean;
  /** Geometry of one person. Shaders take the places from `vat`. */
  geometry: BufferGeometry;
  /** A texel for each vertex in each frame: its place as three half floats, and its normal. */
  vat: DataTexture;
  texW: number;
  /** Vertices in a frame. */
  verts: number;
  clips: Partial<Record<ClipName, BakedClip>>;
  nativeWave: boolean;
  map: Texture | undefined;
  /** Metres covered by two steps, walking and running. */
  cycleWalkM: number;
  cycleRunM: number;
  /**
   * The figure at rest, and its bones' matrices in every frame. Both are for people near by, whose faces would tremble
   * with the coarse places of `vat`.
   */
  mesh: PersonMesh;
  poses: Float32Array;
}

const texW = 1024;
const usualCycleM = { Walk: 1.3, Run: 2.6 } as const;
const footNames = ["foot_l", "foot_r", "Foot.L", "Foot.R", "FootL", "FootR"];

/** Bakes a figure from its model. Undefined when the model shows nobody. */
export function* bakeStyle(
  style: PedestrianStyle,
  level: BakeLevel,
  template: Object3D,
  animations: readonly AnimationClip[],
): Steps<BakedStyle | undefined> {
  const parts = partsFor(template, level);
  if (parts.full.length + parts.simple.length === 0) return undefined;
  const mesh = personMesh(parts);
  yield;
  const skinning = new Skinning(mesh);
  const poser = new Poser(template, animations);
  try {
    poser.pose("Idle", 0);
    const { fit, scale } = fitTo(style.heightM, mesh, skinning);
    const nativeWave = poser.durationS("Wave") > 0;
    const clips: BakedStyle["clips"] = {};
    let frameCount = 0;
    for (const [name, frames] of clipFrames) {
      const durS = poser.durationS(name) || (name === "Wave" ? madeWaveS : 0);
      if (durS === 0) continue;
      clips[name] = { start: frameCount, frames, durS };
      frameCount += frames;
    }
    const verts = mesh.count;
    const texels = new Uint16Array(4 * texW * Math.ceil((frameCount * verts) / texW));
    const poses = new Float32Array(frameCount * skinning.bones.length);
    const feet = footNames.flatMap((name) => template.getObjectByName(name) ?? []).slice(0, 2);
    const cyclesM = { ...usualCycleM } as Record<"Walk" | "Run", number>;
    const place = new Vector3();
    for (const [name, { start, frames, durS }] of Object.entries(clips) as [ClipName, BakedClip][]) {
      const tracks = feet.map((): { [Key in keyof FootTrack]: number[] } => ({ heights: [], depths: [] }));
      for (let frame = 0; frame < frames; frame++) {
        poser.pose(name, frame / frames);
        skinning.pose(fit);
        poses.set(skinning.bones, (start + frame) * skinning.bones.length);
        write(texels, (start + frame) * verts, skinning);
        for (const [i, foot] of feet.entries()) {
          place.setFromMatrixPosition(foot.matrixWorld).applyMatrix4(fit);
          tracks[i].heights.push(place.y);
          tracks[i].depths.push(place.z);
        }
        yield;
      }
      if (name === "Walk" || name === "Run") cyclesM[name] = cycleLength(tracks, durS) ?? usualCycleM[name];
    }
    const vat = new DataTexture(texels, texW, texels.length / 4 / texW, RGBAIntegerFormat, UnsignedShortType);
    vat.magFilter = vat.minFilter = NearestFilter;
    vat.needsUpdate = true;
    return {
      style,
      lod: parts.isBoth,
      geometry: personGeometry(mesh, scale),
      vat,
      texW,
      verts,
      clips,
      nativeWave,
      map: mesh.map,
      cycleWalkM: cyclesM.Walk,
      cycleRunM: cyclesM.Run,
      mesh,
      poses,
    };
  } finally {
    poser.dispose();
  }
}

/** Scales the full form, or the only one, to a height and stands it on the ground. */
function fitTo(heightM: number, { full, count }: PersonMesh, skinning: Skinning): { fit: Matrix4; scale: number } {
  skinning.pose(new Matrix4());
  const box = new Box3().setFromArray(skinning.positions.subarray(0, 3 * (full.count || count)));
  const scale = heightM / Math.max(1e-4, box.max.y - box.min.y);
  const middle = box.getCenter(new Vector3()).multiplyScalar(-scale);
  return {
    fit: new Matrix4().makeTranslation(middle.x, -box.min.y * scale, middle.z).scale(new Vector3(scale, scale, scale)),
    scale,
  };
}

function write(texels: Uint16Array, from: number, { positions, normals }: Skinning): void {
  for (let i = 0, at = 4 * from; i < positions.length; i += 3, at += 4) {
    texels[at] = DataUtils.toHalfFloat(positions[i]);
    texels[at + 1] = DataUtils.toHalfFloat(positions[i + 1]);
    texels[at + 2] = DataUtils.toHalfFloat(positions[i + 2]);
    texels[at + 3] = packNormal(normals[i], normals[i + 1], normals[i + 2]);
  }
}

function personGeometry(mesh: PersonMesh, scale: number): BufferGeometry {
  const { count, positions, normals, colours, means, uvs, slots, index, map } = mesh;
  const places = clothPlaces(mesh);
  const vids = new Float32Array(4 * count);
  for (let i = 0; i < count; i++) vids.set([i, slots[i], places[2 * i], places[2 * i + 1]], 4 * i);
  const geometry = new BufferGeometry()
    .setAttribute(
      "position",
      new BufferAttribute(
        positions.map((value) => value * scale),
        3,
      ),
    )
    .setAttribute("normal", new BufferAttribute(normals, 3))
    .setAttribute("color", new BufferAttribute(colours, 3))
    .setAttribute("aMean", new BufferAttribute(means, 3))
    .setAttribute("aVid", new BufferAttribute(vids, 4))
    .setIndex(index);
  if (map) geometry.setAttribute("uv", new BufferAttribute(uvs, 2));
  return geometry;
}
