import {
  AnimationMixer,
  Box3,
  DoubleSide,
  Group,
  InstancedMesh,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  type Object3D,
  PerspectiveCamera,
  Vector3,
} from "three";
import { MeshoptDecoder } from "three/addons/libs/meshopt_decoder.module.js";
import { GLTFLoader } from "three/addons/loaders/GLTFLoader.js";
import { whole } from "../../../src/core/steps";
import { assetUrl } from "../../../src/world/files/assetUrl";
import {
  modelGeometry,
  type ModelGeometryOptions,
  modelTriangles,
} from "../../../src/world/files/models/modelGeometry";
import type { WorldModel } from "../../../src/world/files/models/worldModel";
import { loadWorldModel } from "../../../src/world/files/models/worldModels";
import { buildLampGroup } from "../../../src/world/nature/lamps/lampGroup";
import { LampLights } from "../../../src/world/nature/lamps/lampLights";
import { lampSpots } from "../../../src/world/nature/lamps/lampSpots";
import type { ThemeId } from "../../../src/world/records";
import { clearPartRules } from "../../../src/world/scenery/catalog/clearParts";
import { modelSpec } from "../../../src/world/scenery/catalog/modelSpec";
import { lookupCatalogEntry } from "../../../src/world/scenery/catalog/sceneryCatalog";
import { readPhotoBytes } from "../../../src/world/terrain/surface/photoBytes";
import { applyPhotoTextures } from "../../../src/world/terrain/surface/photoSurface";
import { PhotoTexturePacks } from "../../../src/world/terrain/surface/photoTexturePacks";
import { texturePackFor } from "../../../src/world/terrain/surface/texturePacks";
import { clear, daylight, passerBy, photograph, ride } from "./studio";
import { addTile, type Sheet } from "./tiles";

/** Distance in metres at which the simple form is mostly seen. */
const farM = 48;

/**
 * Shows decorations of the worlds as they look in rides: black outlines first, then each with and without photos, its
 * simple form, and its clips.
 */
export const showDecor: Sheet = (files) => showVariants(files, () => []);

/** Shows the same as `showDecor`, and also the other colours that the program may give each thing. */
export async function showVariants(
  files: readonly string[],
  variantsOf: (name: string) => ModelGeometryOptions[],
): Promise<void> {
  const names = files.map((file) => file.replace(/^.*\/|\.glb$/g, ""));
  // Not every name with this ending is a simple form: "stone_wall_low" is a low wall.
  const lowNames = new Map(names.map((name) => [name, lookupCatalogEntry(name)?.lowName]));
  const isLowForm = new Set(lowNames.values());
  const shown = names.filter((name) => !isLowForm.has(name));
  const outlines = Object.assign(document.createElement("div"), {
    style: "display: flex; flex-wrap: wrap; width: 1560px",
  });
  addTile("Who is who? In the order below", outlines);
  for (const name of shown) {
    const [full, low] = await Promise.all([
      loadWorldModel(name),
      lowNames.get(name) && names.includes(lowNames.get(name)!) ? loadWorldModel(lowNames.get(name)!) : undefined,
    ]);
    if (full) await showThing(name, full, low, outlines, variantsOf(name));
    else addTile(`${name} can't be read`, document.createElement("canvas"));
  }
}

async function showThing(
  name: string,
  full: WorldModel,
  low: WorldModel | undefined,
  outlines: HTMLElement,
  variants: readonly ModelGeometryOptions[],
): Promise<void> {
  const height = sizeOf(name, full);
  const size = full.size.clone().multiplyScalar(height / full.size.y);
  const [plain, photographed] = [decorMaterial(), decorMaterial()];
  applyPhotoTextures(photographed, await buildPhotos(lookupCatalogEntry(name)?.themes));
  const mesh = (
    model: WorldModel,
    material: MeshStandardMaterial | MeshBasicMaterial,
    turned: number,
    variant?: ModelGeometryOptions,
  ) => {
    const shape = (parts: WorldModel["parts"]) =>
      modelGeometry({ ...model, parts }, { leaf: () => false, ...variant, height });
    const isClear = (part: WorldModel["parts"][number]) =>
      Object.hasOwn(clearPartRules, name) && clearPartRules[name].part.test(part.name);
    const thing = new Mesh(shape(model.parts.filter((part) => !isClear(part))), material);
    const panes = model.parts.filter(isClear);
    if (panes.length > 0) thing.add(new Mesh(shape(panes), clearMaterial));
    thing.rotation.y = turned;
    thing.castShadow = thing.receiveShadow = true;
    return thing.add(bulbsOf(name, thing));
  };
  // Angle at which the thing is shown: long ones stand across the picture.
  const turn = size.z > 1.6 * size.x ? 1.15 : size.x > 3 * size.z ? 0.25 : 0.55;
  const view = { size, widthPx: 770, heightPx: 430 };

  outlines.append(
    inRow({ ...view, widthPx: 150, heightPx: 110, isOutline: true }, [
      mesh(full, new MeshBasicMaterial({ color: 0 }), turn),
    ]),
  );
  addTile(
    `${name}: ${height.toFixed(2)} m, ${modelTriangles(full)} triangles`,
    inRow(view, [mesh(full, photographed, turn), mesh(full, photographed, turn + Math.PI)]),
  );
  const caption = low ? `Without photos, and its simple form: ${modelTriangles(low)} triangles` : "Without photos";
  addTile(
    caption,
    inRow(view, [mesh(full, plain, turn), low ? mesh(low, plain, turn) : mesh(full, plain, turn + Math.PI)]),
  );
  if (variants.length > 0)
    addTile(
      "In other colours",
      inRow(
        view,
        variants.map((variant) => mesh(full, photographed, turn, variant)),
      ),
    );
  addTile(
    `at ${farM} m`,
    fromAfar([mesh(full, photographed, turn), ...(low ? [mesh(low, photographed, turn)] : [])], size),
  );
  await showClips(name, height);
}

const lights = new LampLights();

/** Returns the bulbs that the program hangs into a lamp, as they look by day; nothing for all else. */
function bulbsOf(name: string, { geometry, material }: Mesh): Group {
  const sample = Object.assign(new InstancedMesh(geometry, material, 1), { name });
  sample.setMatrixAt(0, new Matrix4());
  lights.setGlow(0);
  return whole(buildLampGroup(lights, lampSpots(new Group().add(sample)), () => 0)).group;
}

/** Returns the height that the program gives a thing. */
function sizeOf(name: string, { size }: WorldModel): number {
  const { h, len } = modelSpec(name) ?? modelSpec(name.replace(/_low$/, "")) ?? {};
  return h ?? (len ? (len * size.y) / size.x : size.y);
}

/** Glass and foil, as one sees through them in rides. */
const clearMaterial = new MeshStandardMaterial({
  vertexColors: true,
  roughness: 0.3,
  transparent: true,
  opacity: 0.4,
  depthWrite: false,
  side: DoubleSide,
});

const decorMaterial = () => new MeshStandardMaterial({ vertexColors: true, roughness: 0.82, metalness: 0 });

const packs = new Map<ThemeId, Promise<PhotoTexturePacks>>();

/** Loads the photos of walls and roofs alone: those of the ground take long. */
function buildPhotos(themes: readonly ThemeId[] | "all" = "all"): Promise<PhotoTexturePacks> {
  const theme = themes === "all" ? "hills" : themes[0];
  const set = texturePackFor(theme);
  const wanted = new Set<string | null | undefined>([...set.build, ...set.build2]);
  const known =
    packs.get(theme) ??
    (async () => {
      const photos = new PhotoTexturePacks("medium", false, set, (file, size) =>
        wanted.has(file) ? readPhotoBytes(file, size) : Promise.resolve(undefined),
      );
      await photos.ready();
      return photos;
    })();
  packs.set(theme, known);
  return known;
}

interface View {
  size: Vector3;
  widthPx: number;
  heightPx: number;
  isOutline?: boolean;
}

/** Draws things side by side with somebody of 1.8 m, seen from a little above. */
function inRow({ size, widthPx, heightPx, isOutline }: View, things: readonly Mesh[]): HTMLCanvasElement {
  const widthM = Math.hypot(size.x, size.z) * 0.93 + 0.25;
  const person = passerBy();
  // The person stands between two things, behind small and before large ones, or beside a single one.
  if (things.length > 1) person.position.z = widthM * (size.y < 3 ? -0.5 : 0.3);
  else person.position.x = -widthM / 2 - 0.35;
  things.forEach((thing, i) => {
    thing.position.x = (i - (things.length - 1) / 2) * widthM;
  });
  const frameM = Math.max(size.y * 1.15, 1.95, ((widthM * things.length + 0.8) * heightPx) / widthPx);
  const camera = new PerspectiveCamera(24, widthPx / heightPx, 0.1, 4000);
  camera.position.set(
    0,
    frameM * 0.42 + (0.1 * frameM) / Math.tan(Math.PI / 15),
    frameM / 2 / Math.tan(Math.PI / 15) + widthM / 3,
  );
  camera.lookAt(0, frameM * 0.42, 0);
  const scene = daylight(Math.max(widthM * things.length, size.y) * 1.1, ...things, person);
  if (isOutline) {
    scene.children
      .filter((child) => child instanceof Mesh && !things.includes(child))
      .forEach((ground) => {
        ground.visible = false;
      });
    person.traverse((part) => {
      if (part instanceof Mesh) (part as Mesh).material = new MeshBasicMaterial({ color: 0x667788 });
    });
  }
  const picture = photograph(scene, camera, widthPx, heightPx);
  clear(scene);
  return picture;
}

/** Draws things `farM` away, with as many pixels as in a ride. */
function fromAfar(things: readonly Mesh[], size: Vector3): HTMLCanvasElement {
  const widthM = Math.hypot(size.x, size.z) + 0.5;
  const perM = ride.heightPx / 2 / Math.tan((ride.fovDegrees * Math.PI) / 360) / farM;
  const [width, height] = [
    Math.ceil(Math.max(60, widthM * things.length * perM)),
    Math.ceil(Math.max(40, size.y * perM * 1.25)),
  ];
  things.forEach((thing, i) => {
    thing.position.x = (i - (things.length - 1) / 2) * widthM;
  });
  const camera = new PerspectiveCamera((Math.atan(height / 2 / perM / farM) * 360) / Math.PI, width / height, 1, 2000);
  camera.position.set(0, 1.6, farM);
  camera.lookAt(0, size.y / 2, 0);
  const scene = daylight(Math.max(widthM * things.length, size.y), ...things);
  const picture = photograph(scene, camera, width, height);
  clear(scene);
  return picture;
}

const animated = new GLTFLoader().setMeshoptDecoder(MeshoptDecoder);
const momentsEach = 8;

/** Adds a film strip for each clip in the model's file, at the height that the program gives it. */
async function showClips(name: string, heightM: number): Promise<void> {
  const { animations, scene: rest } = await animated.loadAsync(assetUrl(`models/${name}.glb`));
  if (animations.length === 0) return;
  const size = new Box3().setFromObject(rest, true).getSize(new Vector3());
  const scale = heightM / size.y;
  for (const clip of animations) {
    const figures = await Promise.all(
      Array.from({ length: momentsEach }, (_, i) => posed(name, clip.name, i / momentsEach, scale)),
    );
    const [width, most] = [1550, 330];
    const gapM = Math.max(Math.max(size.z, size.x) * scale * 1.2, (heightM * 1.3 * width) / most / momentsEach);
    figures.forEach((figure, i) => {
      figure.position.x = (i - (figures.length - 1) / 2) * gapM;
      figure.rotation.y = size.z > 1.3 * size.x ? 1.35 : 0.4;
    });
    const height = Math.round(Math.min(most, (width / (momentsEach * gapM)) * heightM * 1.35));
    const frameM = (momentsEach * gapM * height) / width;
    const camera = new PerspectiveCamera(8, width / height, 0.1, 1000);
    camera.position.set(0, frameM * 0.8, frameM / 2 / Math.tan(Math.PI / 45));
    camera.lookAt(0, heightM * 0.5, 0);
    const scene = daylight(momentsEach * gapM * 0.6, ...figures);
    addTile(`${name}: ${clip.name}, ${clip.duration.toFixed(1)} s`, photograph(scene, camera, width, height));
    clear(scene);
  }
}

async function posed(name: string, clip: string, share: number, scale: number): Promise<Object3D> {
  const { scene, animations } = await animated.loadAsync(assetUrl(`models/${name}.glb`));
  const moves = animations.find((animation) => animation.name === clip)!;
  const mixer = new AnimationMixer(scene);
  mixer.clipAction(moves).play();
  mixer.setTime(moves.duration * share);
  scene.scale.setScalar(scale);
  scene.traverse((part) => {
    part.frustumCulled = false;
    part.castShadow = part instanceof Mesh;
  });
  return new Group().add(scene);
}
