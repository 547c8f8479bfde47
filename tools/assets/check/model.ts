import { readFile } from "node:fs/promises";
import { type Document, getBounds, type Material, type Primitive } from "@gltf-transform/core";
import sharp from "sharp";
import { srgbToLinear } from "../../../src/core/colour";
import { isGreen, isLeafName } from "../../../src/world/files/models/surfaceKinds";
import { glbFiles } from "../kit/glb";

/** Facts about a model's file that tests ask for. */
export interface ModelFacts {
  document: Document;
  triangles: number;
  vertices: number;
  /** Size of the box around the whole model, in metres. */
  size: readonly number[];
  middle: readonly number[];
  lowestM: number;
  materials: readonly string[];
}

export async function readModel(file: string): Promise<ModelFacts> {
  const document = await glbFiles.readBinary(await readFile(`assets/${file}`));
  const root = document.getRoot();
  const primitives = root.listMeshes().flatMap((mesh) => mesh.listPrimitives());
  const { min, max } = getBounds(root.listScenes()[0]);
  return {
    document,
    triangles: primitives.reduce((sum, primitive) => sum + primitive.getIndices()!.getCount() / 3, 0),
    vertices: primitives.reduce((sum, primitive) => sum + primitive.getAttribute("POSITION")!.getCount(), 0),
    size: max.map((value, axis) => value - min[axis]),
    middle: max.map((value, axis) => (value + min[axis]) / 2),
    lowestM: min[1],
    materials: root.listMaterials().map((material) => material.getName()),
  };
}

interface StandingNeeds {
  triangles: readonly [least: number, most: number];
  /** For a simple form: the full one that it stands in for. */
  full?: ModelFacts & { name: string };
}

/** Faults of a plant or a rock. */
export async function standingFaults(facts: ModelFacts, needs: StandingNeeds): Promise<string[]> {
  return [...formFaults(facts, needs), ...(await greenFaults(facts.document))];
}

/** Finds faults in the shape of anything that stands on the ground. */
export function formFaults(
  { triangles, size, middle, lowestM }: ModelFacts,
  { triangles: [least, most], full }: StandingNeeds,
): string[] {
  const faults: string[] = [];
  if (triangles < least || triangles > most) faults.push(`${triangles} triangles, not ${least} to ${most}`);
  if (Math.abs(lowestM) > 0.01 * size[1])
    faults.push(`its lowest point is at ${lowestM.toFixed(2)} m, not on the ground`);
  for (const [axis, [more, less]] of [
    ["wider", "narrower"],
    ["higher", "lower"],
    ["deeper", "shallower"],
  ].entries()) {
    if (!full) break;
    const [change, shift] = [size[axis] - full.size[axis], Math.abs(middle[axis] - full.middle[axis])];
    if (Math.abs(change) > 0.03 * full.size[1])
      faults.push(
        `${Math.round((100 * Math.abs(change)) / full.size[axis])} % ${change > 0 ? more : less} than ${full.name}`,
      );
    else if (shift > 0.03 * full.size[1]) faults.push(`stands ${shift.toFixed(2)} m beside ${full.name}`);
  }
  return faults;
}

/**
 * Finds green surfaces that don't count as foliage. The program lets all that is green sway and glow like leaves, even
 * the moss on a stone.
 */
async function greenFaults(document: Document): Promise<string[]> {
  const primitives = document
    .getRoot()
    .listMeshes()
    .flatMap((mesh) => mesh.listPrimitives());
  const green = await Promise.all(
    primitives.map(async (primitive) => {
      const material = primitive.getMaterial()!;
      return !isLeafName(material.getName()) && (await showsGreen(primitive, material))
        ? [`${material.getName()} is green, so it counts as foliage`]
        : [];
    }),
  );
  return green.flat();
}

async function showsGreen(primitive: Primitive, material: Material): Promise<boolean> {
  const [r, g, b] = material.getBaseColorFactor();
  const picture = material.getBaseColorTexture()?.getImage();
  const coordinates = primitive.getAttribute("TEXCOORD_0");
  if (!picture || !coordinates) return isGreen({ r, g, b });
  const {
    data,
    info: { width, height, channels },
  } = await sharp(picture).raw().toBuffer({ resolveWithObject: true });
  const at = [0, 0];
  for (let i = 0; i < coordinates.getCount(); i++) {
    const [u, v] = coordinates.getElement(i, at);
    const texel =
      (Math.min(height - 1, Math.floor(v * height)) * width + Math.min(width - 1, Math.floor(u * width))) * channels;
    const [red, green, blue] = data.subarray(texel, texel + 3).map((byte) => byte);
    if (isGreen({ r: srgbToLinear(red / 255) * r, g: srgbToLinear(green / 255) * g, b: srgbToLinear(blue / 255) * b }))
      return true;
  }
  return false;
}
