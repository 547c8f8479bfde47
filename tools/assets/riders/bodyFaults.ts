import type { Document, Node, Primitive } from "@gltf-transform/core";
import { Quaternion, Vector3 } from "three";
import { headBackOf, headMiddleZ, headSampleY } from "../../../src/world/riders/body/headBack";

const sides = ["l", "r"];
const rigBones = [
  "root",
  "pelvis",
  "spine_01",
  "spine_02",
  "spine_03",
  "neck_01",
  "Head",
  ...sides.flatMap((side) =>
    ["clavicle", "upperarm", "lowerarm", "hand", "thigh", "calf", "foot", "ball"].map((name) => `${name}_${side}`),
  ),
];
const fingers = sides.flatMap((side) =>
  ["thumb", "index", "middle", "ring", "pinky"].flatMap((finger) =>
    [1, 2, 3].map((joint) => `${finger}_0${joint}_${side}`),
  ),
);

/**
 * Joints on whose places the program's clothes, hair and helmets rely, for somebody 1.81 m tall: height of a joint, or
 * its distance from the middle.
 */
const measures: readonly [string, 0 | 1, number][] = [
  ["calf_l", 1, 0.542],
  ["thigh_l", 1, 0.971],
  ["spine_03", 1, 1.311],
  ["neck_01", 1, 1.52],
  ["Head", 1, 1.6],
  ["thigh_l", 0, 0.114],
  ["upperarm_l", 0, 0.212],
  ["lowerarm_l", 0, 0.463],
  ["hand_l", 0, 0.706],
];
const triangles = { Fahrer: [10_000, 14_000], Fahrer_schlicht: [3500, 5500], Fahrer_fern: [900, 1500] } as const;

/** What would keep the program from dressing and posing a rider's body. */
export function bodyFaults(document: Document, figure: "m" | "w"): string[] {
  const root = document.getRoot();
  const scale = figure === "w" ? 0.95 : 1;
  const nodes = new Map(root.listNodes().map((node) => [node.getName(), node]));
  const faults = [...rigBones, ...fingers].filter((bone) => !nodes.has(bone)).map((bone) => `has no bone ${bone}`);
  if (faults.length > 0) return faults;
  for (const [bone, axis, wanted] of measures) {
    const found = nodes.get(bone)!.getWorldTranslation()[axis] / scale;
    if (Math.abs(found - wanted) > 0.001) faults.push(`${bone} is at ${found.toFixed(3)}, not ${wanted}`);
  }
  for (const bone of fingers) if (!curlsToPalm(nodes.get(bone)!, bone)) faults.push(`${bone} doesn't curl to the palm`);

  for (const [name, [least, most]] of Object.entries(triangles)) {
    const parts = nodes.get(name)?.getMesh()?.listPrimitives() ?? [];
    if (parts.length !== 1) {
      faults.push(`${name} has ${parts.length} parts instead of one`);
      continue;
    }
    const count = parts[0].getIndices()!.getCount() / 3;
    if (count < least || count > most) faults.push(`${name} has ${count} triangles, not ${least} to ${most}`);
    for (const attribute of ["_TPOSE", "TEXCOORD_0", "JOINTS_0", "WEIGHTS_0"])
      if (!parts[0].getAttribute(attribute)) faults.push(`${name} has no ${attribute}`);
    const shapes = (nodes.get(name)!.getMesh()!.getExtras().targetNames ?? []) as string[];
    for (const shape of ["rund", "schmal", "alt"])
      if (!shapes.includes(shape)) faults.push(`${name} can't become "${shape}"`);
  }
  return faults.length > 0
    ? faults
    : [
        ...skinFaults(root.listScenes()[0].getExtras(), figure),
        ...surfaceFaults(nodes.get("Fahrer")!.getMesh()!.listPrimitives()[0], scale),
      ];
}

/** Whether a finger curls to the palm: it turns around its own X axis, and its tip must go down. */
function curlsToPalm(finger: Node, name: string): boolean {
  const axis = new Vector3(1, 0, 0).applyQuaternion(new Quaternion(...finger.getWorldRotation()));
  return axis.distanceTo(new Vector3(0, 0, name.endsWith("_l") ? -1 : 1)) < 0.01;
}

interface Extras {
  atlas?: { augen?: unknown[]; wimpern?: unknown[]; gesicht?: { von?: unknown[]; abbildung?: unknown[][] } };
  haut?: { standard?: string; varianten?: Record<string, { mittel: number[]; datei: string | null }> };
}

function skinFaults({ atlas, haut }: Extras, figure: string): string[] {
  const faults: string[] = [];
  const fields = [atlas?.augen, atlas?.wimpern, atlas?.gesicht?.von];
  if (
    fields.some((field) => field?.length !== 4) ||
    atlas?.gesicht?.abbildung?.slice(0, 2).some((row) => row.length !== 3)
  )
    faults.push("doesn't say where eyes and face are");
  const variants = Object.entries(haut?.varianten ?? {});
  if (variants.length !== 9 || !haut?.varianten?.[haut.standard ?? ""])
    faults.push(`has ${variants.length} skins instead of nine with a first one`);
  for (const [
    name,
    {
      mittel: [r, g, b],
      datei,
    },
  ] of variants) {
    const [tone, age] = name.split("-");
    const [light, wanted] = [0.2126 * r + 0.7152 * g + 0.0722 * b, { hell: 0.4, mittel: 0.16, dunkel: 0.04 }[tone]!];
    if (Math.abs(light / wanted - 1) > 0.15)
      faults.push(`skin ${name} has the light ${light.toFixed(3)}, not ${wanted}`);
    if (datei !== (name === haut?.standard ? null : `rider_haut_${figure}_${tone}_${age}.jpg`))
      faults.push(`skin ${name} is looked for in ${datei}`);
  }
  return faults;
}

function surfaceFaults(skin: Primitive, scale: number): string[] {
  const places = skin.getAttribute("_TPOSE")!;
  const points = Float64Array.from(
    { length: 3 * places.getCount() },
    (_, i) => places.getElement(Math.floor(i / 3), [])[i % 3] / scale,
  );
  const indices = skin.getIndices()!.getArray()!;
  const faults: string[] = [];
  const top = points.reduce((most, value, i) => (i % 3 === 1 ? Math.max(most, value) : most), 0);
  if (Math.abs(top - 1.81) > 0.002) faults.push(`is ${top.toFixed(3)} m tall, not 1.81`);
  const middle = { y: top - 0.105, z: headMiddleZ(points, indices, top) };
  if (Math.abs(middle.z + 0.006) > 0.001)
    faults.push(`the middle of the head is at ${middle.z.toFixed(4)}, not -0.006`);
  // Where the cut through the head misses the triangles at the back, the face is found in their place.
  const miss = headBackOf(points, indices, middle).findLastIndex(
    (z, i) => middle.y + headSampleY(i) < top - 0.003 && z > -0.02,
  );
  if (miss >= 0) faults.push(`the back of the head isn't found at ${(middle.y + headSampleY(miss)).toFixed(3)} m`);
  return faults;
}
