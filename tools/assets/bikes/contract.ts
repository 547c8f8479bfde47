import type { Document, Node } from "@gltf-transform/core";
import { bikeModels } from "../../../src/world/riders/bikeCatalog";
import { readModel } from "../check/model";
import type { Contract } from "../contract";
import { pointOf } from "../kit/mesh";
import { minus, unit } from "../kit/vectors";
import { levels } from "./detail";
import type { BikeName } from "./layout";
import { saddleMovesM } from "./saddleRoom";

const files = new Map<string, { name: BikeName; level: (typeof levels)[number] }>(
  Object.entries(bikeModels).flatMap(([name, { file }]) =>
    levels.map((level) => [`world/${file}${level.suffix}.glb`, { name: name as BikeName, level }] as const),
  ),
);

export const contract: Contract = {
  files: [...files.keys()],
  cheapest: "world/models/bike_gravel_lod2.glb",
  async faultsOf(file) {
    const { document, triangles, materials, lowestM } = await readModel(file);
    const { name, level } = files.get(file)!;
    const faults = nodeFaults(document, name);
    if (triangles > level.triangles) faults.push(`${triangles} triangles, not at most ${level.triangles}`);
    if (Math.abs(lowestM) > 0.01) faults.push(`stands ${lowestM.toFixed(3)} m above the ground`);
    const unknown = materials.filter((material) => !["rahmen", "metall", "gummi", "kunststoff"].includes(material));
    if (unknown.length > 0 || !materials.includes("rahmen")) faults.push(`is made of ${materials.join(", ")}`);
    if (document.getRoot().listTextures().length > 0) faults.push("keeps colours in a picture, which nobody reads");
    return [...faults, ...seatFaults(document, name)];
  },
};

/**
 * Finds nodes that lie beside their place in the catalog: riders are fitted to the catalog, so they would float above
 * such a bike or sink into it.
 */
function nodeFaults(document: Document, name: BikeName): string[] {
  const {
    bottomBracket: [, y, z],
    saddle,
    grip,
    drop,
    crankLength,
    pedalX,
  } = bikeModels[name];
  const nodes = new Map(
    document
      .getRoot()
      .listNodes()
      .map((node) => [node.getName(), node]),
  );
  const opposite = ([left, up, ahead]: readonly number[]) => [-left, up, ahead];
  const [pedalL, pedalR] = [
    [pedalX, y + crankLength, z],
    [-pedalX, y - crankLength, z],
  ];
  const places: Record<string, readonly number[]> = {
    rad: [0, 0, 0],
    kurbel: [0, y, z],
    anker_tretlager: [0, y, z],
    pedal_l: pedalL,
    pedal_r: pedalR,
    anker_sattel: saddle,
    anker_griff_l: grip,
    anker_griff_r: opposite(grip),
    ...(drop ? { anker_unterlenker_l: drop, anker_unterlenker_r: opposite(drop) } : {}),
  };
  const faults = Object.entries(places).flatMap(([node, place]) => {
    const found = nodes.get(node)?.getWorldTranslation();
    if (!found) return [`has no ${node}`];
    const off = Math.hypot(...found.map((value, axis) => value - place[axis]));
    return off > 1e-4 ? [`${node} is ${(100 * off).toFixed(1)} cm beside its place`] : [];
  });
  const turned = [...nodes.values()].filter((node) => !isPlain(node));
  if (turned.length > 0)
    faults.push(`${turned.map((node) => node.getName()).join(", ")}: turned or scaled, which nobody reads`);
  const { lenkwinkel, kurbelLaenge, pedalX: pedal, radDurchmesser } = nodes.get("rad")?.getExtras() ?? {};
  if (kurbelLaenge !== crankLength || pedal !== pedalX || typeof lenkwinkel !== "number")
    faults.push("rad doesn't say the catalog's measures");
  for (const wheel of ["vorderrad", "hinterrad"]) {
    const centre = nodes.get(wheel)?.getWorldTranslation();
    if (!centre || Math.abs(2 * centre[1] - Number(radDurchmesser)) > 1e-4 || Math.abs(centre[0]) > 1e-4)
      faults.push(`${wheel} doesn't stand on the ground in the middle`);
  }
  return faults;
}

function isPlain(node: Node): boolean {
  return (
    node.getRotation().every((value, axis) => value === (axis === 3 ? 1 : 0)) &&
    node.getScale().every((value) => value === 1)
  );
}

/**
 * Finds faults around the saddle. The program moves all vertices near it to the rider's height, so the whole saddle
 * must lie in that region, none of the painted frame may, and nothing else may stand where the saddle comes down.
 */
function seatFaults(document: Document, name: BikeName): string[] {
  const { saddle, bottomBracket } = bikeModels[name];
  const lowestM = 0.07 - saddleMovesM[name][0];
  const along = unit(minus(saddle, bottomBracket));
  const faults = new Set<string>();
  for (const node of document
    .getRoot()
    .listNodes()
    .filter((one) => one.getMesh() && one.getParentNode()?.getName() === "rad")) {
    for (const primitive of node.getMesh()!.listPrimitives()) {
      const positions = primitive.getAttribute("POSITION")!.getArray()!;
      for (let i = 0; i < positions.length; i += 3) {
        const [x, y, z] = minus(pointOf(positions, i / 3), saddle);
        const fromLineM = Math.hypot(x, y * along[2] - z * along[1]);
        const isMoved =
          y >= -0.13 &&
          Math.abs(x) <= 0.13 &&
          Math.abs(z) <= 0.24 &&
          (fromLineM < 0.035 || (y > -0.08 && Math.abs(z) < 0.17));
        const downM = -(y * along[1] + z * along[2]);
        if (isMoved && primitive.getMaterial()!.getName() === "rahmen") faults.add("its frame moves with the saddle");
        if (!isMoved && y > -0.08 && Math.abs(x) < 0.2 && Math.abs(z) < 0.24)
          faults.add("a part of its saddle stays when riders move it");
        if (!isMoved && fromLineM < 0.035 && downM < lowestM)
          faults.add(`something stands ${(100 * downM).toFixed(0)} cm below the saddle, which comes down to there`);
      }
    }
  }
  return [...faults];
}
