import type { Document } from "@gltf-transform/core";
import { readModel } from "../check/model";
import type { Contract } from "../contract";
import { modelFile } from "../kit/modelRecipes";
import { cycleM } from "./footprints";

/** Heights in metres to which the program scales the people. */
const heights = {
  hu_woman_jacket: 1.69,
  hu_woman_casual: 1.72,
  hu_man_suit: 1.83,
  hu_man_sleeves: 1.77,
  hu_woman_blouse: 1.66,
  hu_woman_senior: 1.59,
  hu_man_shirt: 1.87,
  hu_man_senior: 1.76,
  hu_man_jacket: 1.82,
};
const files = new Map(Object.entries(heights).map(([name, heightM]) => [modelFile(name), heightM]));

export const contract: Contract = {
  files: [...files.keys()],
  async faultsOf(file) {
    const { document, vertices, size } = await readModel(file);
    const faults = [...partFaults(document, file), ...clipFaults(document)];
    // The program stores every vertex in every frame of every clip.
    if (vertices > 3500) faults.push(`${vertices} vertices, not at most 3500`);
    if (Math.abs(size[1] / files.get(file)! - 1) > 0.02)
      faults.push(`is ${size[1].toFixed(2)} m tall, not ${files.get(file)}`);
    return faults;
  },
};

/** Words in the names of materials by which the program tints them; the first that fits counts. */
const tinted = [
  ["skin"],
  ["hair"],
  ["jacket", "coat", "suit"],
  ["shirt", "dress", "sweater", "hoodie", "top"],
  ["pant", "trouser", "jean", "skirt"],
];

function partFaults(document: Document, file: string): string[] {
  const root = document.getRoot();
  const faults: string[] = [];
  const slotOf = (name: string) => tinted.findIndex((words) => words.some((word) => name.includes(word)));
  const slots = new Map(root.listMaterials().map((material) => [material.getName(), slotOf(material.getName())]));
  const wantsJacket = /jacket|suit|man_senior/.test(file) && !file.includes("woman_senior");
  for (const slot of [0, 1, 3, 4, ...(wantsJacket ? [2] : [])])
    if (![...slots.values()].includes(slot)) faults.push(`has nothing named ${tinted[slot].join(" or ")}`);
  for (const material of root.listMaterials()) {
    const mean = material.getExtras().mean as number[] | undefined;
    if (mean?.length !== 3) faults.push(`${material.getName()} doesn't say its mean colour`);
  }
  if (root.listTextures().length !== 1) faults.push(`has ${root.listTextures().length} pictures instead of one`);
  const bodies = root.listNodes().filter((node) => node.getMesh());
  const simple = bodies.filter((node) => node.getParentNode()?.getName().endsWith("_low"));
  if (simple.length === 0 || simple.length === bodies.length) faults.push("needs a full and a simple form");
  if (bodies.some((node) => node.getSkin() !== bodies[0].getSkin())) faults.push("has more than one skeleton");
  return faults;
}

function clipFaults(document: Document): string[] {
  const names = document
    .getRoot()
    .listAnimations()
    .map((clip) => clip.getName());
  const missing = ["Walk", "Run", "Idle", "Clap", "Wave", "Sit"].filter((name) => !names.includes(name));
  if (missing.length > 0) return [`can't ${missing.join(", ")}`];
  return (
    [
      ["Walk", 24, 1.2, 1.5],
      ["Run", 16, 2.2, 2.8],
    ] as const
  ).flatMap(([name, frames, least, most]) => {
    const found = cycleM(document, name, frames);
    return found >= least && found <= most
      ? []
      : [`covers ${found.toFixed(2)} m with each cycle of ${name}, not ${least} to ${most}`];
  });
}
