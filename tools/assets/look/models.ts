import { DoubleSide, FrontSide, Mesh, MeshStandardMaterial, PerspectiveCamera } from "three";
import { lookupCatalogEntry } from "../../../src/world/scenery/catalog/sceneryCatalog";
import { modelGeometry, modelTriangles } from "../../../src/world/files/models/modelGeometry";
import type { WorldModel } from "../../../src/world/files/models/worldModel";
import { loadWorldModel } from "../../../src/world/files/models/worldModels";
import { standingRows } from "../check/rows";
import { addTile, type Sheet } from "./tiles";
import { clear, daylight, passerBy, photograph, ride } from "./studio";

/** Distance in metres at which the full form gives way to the simple one. */
const changeM = 48;

/** Shows the full and the simple form side by side, close by and where one replaces the other. */
export const showModels: Sheet = async (files) => {
  const names = files.map((file) => file.replace(/^.*\/|\.glb$/g, ""));
  for (const name of names.filter((file) => !file.endsWith("_low") || !names.includes(file.replace(/_low$/, "")))) {
    const [full, low] = await Promise.all([
      loadWorldModel(name),
      names.includes(`${name}_low`) ? loadWorldModel(`${name}_low`) : undefined,
    ]);
    if (full) showModel(name, full, low, standingRows.get(name)?.heightM);
    else addTile(`${name} can't be read`, document.createElement("canvas"));
  }
};

/** Whether a plant is drawn from both sides: grass, reed and what grows among them. */
function isThin(name: string): boolean {
  const category = lookupCatalogEntry(name)?.category;
  return category === "grass" || category === "flower" || name === "dune_grass";
}

/** Shows a model in the height that the program gives it. */
function showModel(name: string, full: WorldModel, low?: WorldModel, heightM = full.size.y): void {
  const { x, y, z } = full.size.clone().multiplyScalar(heightM / full.size.y);
  const gapM = x * 0.6 + 0.4;
  const person = passerBy();
  const meshes = [full, ...(low ? [low] : [])].map((model, i, all) => {
    const mesh = new Mesh(
      modelGeometry(model, { height: heightM }),
      new MeshStandardMaterial({
        vertexColors: true,
        roughness: 0.9,
        side: isThin(name) ? DoubleSide : FrontSide,
      }),
    );
    mesh.position.x = (i - (all.length - 1) / 2) * 2 * gapM;
    mesh.castShadow = mesh.receiveShadow = true;
    return mesh;
  });
  // The person stands in the middle of two forms, or beside a single one.
  person.position.set(low ? 0 : x / 2 + 0.4, 0, z / 2 + 0.3);
  const widthM = 2 * gapM * meshes.length;
  const scene = daylight(Math.max(widthM, y) * 1.2, ...meshes, person);

  const [width, height] = [y > 1.3 * widthM ? 440 : 640, 440];
  const frameM = Math.max(y, 1.9, (widthM * height) / width) * 1.12;
  const close = new PerspectiveCamera(30, width / height, 0.05, 2000);
  close.position.set(0, frameM * 0.5, z / 2 + frameM / 2 / Math.tan(Math.PI / 12));
  close.lookAt(0, frameM * 0.45, 0);
  const triangles = [full, ...(low ? [low] : [])].map(modelTriangles).join(" / ");
  addTile(`${name}: ${y.toFixed(2)} m, ${triangles} triangles`, photograph(scene, close, width, height));

  // Pixels per metre at the distance `changeM`, as in a ride.
  const perMetre = ride.heightPx / 2 / Math.tan((ride.fovDegrees * Math.PI) / 360) / changeM;
  const [farWidth, farHeight] = [widthM, Math.max(y, 1.9)].map((metres) =>
    Math.ceil(Math.max(80, metres * perMetre * 1.15)),
  );
  const far = new PerspectiveCamera(
    (Math.atan(farHeight / 2 / perMetre / changeM) * 360) / Math.PI,
    farWidth / farHeight,
    1,
    2000,
  );
  far.position.set(0, 1.6, changeM);
  far.lookAt(0, y / 2, 0);
  addTile(`at ${changeM} m`, photograph(scene, far, farWidth, farHeight));
  clear(scene);
}
