import sharp from "sharp";
import { readModel } from "../check/model";
import type { Contract } from "../contract";
import { modelFile } from "../kit/modelRecipes";
import { bodyFaults } from "./bodyFaults";

const figures = ["m", "w"];
const skinFiles = figures.flatMap((figure) =>
  ["hell", "mittel", "dunkel"].flatMap((tone) =>
    ["jung", "mittel", "alt"]
      .filter((age) => tone !== "hell" || age !== "jung")
      .map((age) => `world/models/rider_haut_${figure}_${tone}_${age}.jpg`),
  ),
);

export const contract: Contract = {
  files: [
    ...figures.map((figure) => modelFile(`rider_mh_${figure}`)),
    ...skinFiles,
    modelFile("helmet_road"),
    modelFile("helmet_road_lod1"),
  ],
  cheapest: modelFile("helmet_road_lod1"),
  async faultsOf(file) {
    if (file.endsWith(".jpg")) {
      const { width, height } = await sharp(`assets/${file}`).metadata();
      return width === height && width >= 1024 ? [] : [`is ${width} × ${height}, not a square of 1024 or more`];
    }
    return file.includes("helmet")
      ? helmetFaults(file)
      : bodyFaults((await readModel(file)).document, file.includes("_w") ? "w" : "m");
  },
};

async function helmetFaults(file: string): Promise<string[]> {
  const { document, triangles, materials, size } = await readModel(file);
  const faults: string[] = [];
  const most = file.includes("lod1") ? 2200 : 8000;
  if (triangles > most) faults.push(`${triangles} triangles, not at most ${most}`);
  const root = document
    .getRoot()
    .listNodes()
    .find((node) => node.getName() === "helm");
  if (!root || root.getMesh()) faults.push("has no empty node helm");
  for (const name of ["schale", "visier", "rest"]) if (!materials.includes(name)) faults.push(`has nothing of ${name}`);
  if (document.getRoot().listTextures().length > 0) faults.push("keeps colours in a picture, which nobody reads");
  if (size[0] < 0.16 || size[0] > 0.23) faults.push(`is ${size[0].toFixed(2)} m wide`);
  return faults;
}
