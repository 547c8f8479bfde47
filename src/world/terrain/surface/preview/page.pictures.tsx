// A page that shows every surface without a world around it: a straight road over made-up ground, as far from the
// origin as the longest route leads.
import {
  BufferGeometry,
  CustomToneMapping,
  Float32BufferAttribute,
  Group,
  type Material,
  Mesh,
  PerspectiveCamera,
  Scene,
  WebGLRenderer,
} from "three";
import { smoothStep } from "../../../../core/easing";
import { whole } from "../../../../core/steps";
import { colorGradeFor } from "../../../nature/air/colorGrade";
import { installToneMapping } from "../../../nature/air/toneMapping";
import { directionFromAngles } from "../../../nature/weather/directionFromAngles";
import type { ThemeId } from "../../../records";
import { buildMarkings } from "../../../road/markings/buildMarkings";
import { markingRuns } from "../../../road/markings/markingRuns";
import { createRoadKit, loadRoadPhotos } from "../../../road/roadKit";
import { roadStyleFor } from "../../../road/roadStyles";
import { extrudeAlongRoute, sectionStart, type StripOptions } from "../../../road/section/extrude";
import { addEdge } from "../../../road/section/roadEdges";
import { gravelShoulder, onSide, type Profile, roadProfile, vergeProfile } from "../../../road/section/profiles";
import { RoutePath } from "../../../routes/routePath";
import { fbmNoise } from "../../../space/valueNoise";
import { cityLook, themePresets } from "../../../routes/themes";
import { isSoftwareRenderer } from "../../../quality/gpuName";
import { rendererName } from "../../../quality/probeGraphics";
import type { Tier } from "../../../quality/tiers";
import { WorldLight } from "../../../view/light/worldLight";
import { PhotoTexturePacks } from "../photoTexturePacks";
import { TerrainMaterial } from "../terrainMaterial";
import { texturePackFor, texturePackKey } from "../texturePacks";
import { acquireWorldTextures } from "../worldTextures";

const query = new URLSearchParams(location.search);
const text = (name: string, usual: string) => query.get(name) ?? usual;
const number = (name: string, usual: number) => Number(query.get(name) ?? usual);

const isCity = text("theme", "") === "city";
const theme = isCity ? cityLook : themePresets[text("theme", "hills") as ThemeId];
const tier = text("tier", "high") as Tier;
const originX = 30_000;
const lengthM = 800;
const route = new RoutePath({
  id: "straight",
  loop: false,
  path: { type: "turtle", start: [originX, 0], heading: 0, steps: [{ len: lengthM }] },
  elevation: [
    [0, 0],
    [1, 0],
  ],
});
const start = sectionStart(route, 0);

const scene = new Scene();
const set = acquireWorldTextures();
const pack = texturePackFor(texturePackKey(theme.id, isCity));
const photos = new PhotoTexturePacks(query.has("bare") ? "low" : tier, isCity, pack);
const ground = new TerrainMaterial({ theme, seed: 7, textures: set, set: pack, photos });
const kit = createRoadKit(set, ground.material, query.has("bare") ? undefined : await loadRoadPhotos(pack));
const group = new Group();
group.position.set(start.x, 0, start.z);
scene.add(group);

function show(geometry: BufferGeometry | undefined, material: Material): void {
  if (!geometry) return;
  const mesh = new Mesh(geometry, material);
  mesh.receiveShadow = true;
  group.add(mesh);
}

/** A slope on the left that turns to rock, a lake on the right. */
function height(x: number, z: number): number {
  const away = Math.max(0, Math.abs(z) - 11);
  const hill = z < 0 ? 26 * smoothStep(20, 90, away) + 0.12 * away : -7 * smoothStep(12, 60, away);
  return -0.9 - 2.4 * smoothStep(0, 3, away) + hill + Math.min(1, away / 20) * 3 * fbmNoise(x / 60, z / 60, 3);
}

const waterM = -6;

function addGround(): void {
  const step = 4;
  const [columns, rows] = [lengthM / step, 120];
  const position: number[] = [];
  const normal: number[] = [];
  const mix: number[] = [];
  const tint: number[] = [];
  const water: number[] = [];
  const index: number[] = [];
  for (let j = 0; j <= rows; j++) {
    for (let i = 0; i <= columns; i++) {
      const [x, z] = [i * step - 40, (j - rows / 2) * step];
      const [y, sx, sz] = [
        height(x, z),
        (height(x + 2, z) - height(x - 2, z)) / 4,
        (height(x, z + 2) - height(x, z - 2)) / 4,
      ];
      const ny = 1 / Math.hypot(sx, 1, sz);
      position.push(x, y, z);
      normal.push(-sx * ny, ny, -sz * ny);
      mix.push(
        smoothStep(0.2, 0.42, 1 - ny) + number("rock", 0),
        1 - smoothStep(waterM + 0.9, waterM + 2.4, y),
        Math.max(number("forest", 0), 0.55 * (1 - smoothStep(11, 13, Math.abs(z)))),
        theme.id === "winter" ? 1 - smoothStep(0.55, 0.8, 1 - ny) : 0,
      );
      tint.push(0.5 + 0.9 * fbmNoise(x / 260, z / 260, 9, 3));
      water.push(y - waterM);
      if (i === columns || j === rows) continue;
      const a = j * (columns + 1) + i;
      index.push(a, a + columns + 1, a + columns + 2, a, a + columns + 2, a + 1);
    }
  }
  show(
    new BufferGeometry()
      .setIndex(index)
      .setAttribute("position", new Float32BufferAttribute(position, 3))
      .setAttribute("normal", new Float32BufferAttribute(normal, 3))
      .setAttribute("aMix", new Float32BufferAttribute(mix, 4))
      .setAttribute("aTint", new Float32BufferAttribute(tint, 1))
      .setAttribute("aWl", new Float32BufferAttribute(water, 1))
      .setAttribute("aCrops", new Float32BufferAttribute(new Float32Array(water.length).fill(1), 1)),
    ground.material,
  );
}

const strip = (profile: Profile, options: StripOptions) =>
  extrudeAlongRoute(route, 0, lengthM, profile, options, start);

function addRoad(): void {
  const style = roadStyleFor(theme.id, isCity);
  whole(kit.prepare(style, theme, number("seed", 7)));
  if (query.has("cobbles")) {
    show(strip(roadProfile, { step: 2, vScale: 2.4, uMeters: 2.4 }), whole(kit.city()).cobble);
  } else {
    show(strip(roadProfile, { step: 2, vScale: 72 }), kit.asphalt);
    const fork = { a: 18, b: 40, side: 1 } as const;
    const runs = markingRuns({
      route,
      a: 0,
      b: lengthM,
      style,
      curv: (d) => (d > 60 && d < 90 ? 1 : 0),
      forks: [fork],
    });
    show(
      buildMarkings(route, [{ a0: 0, b0: lengthM, runs }], query.has("finish") ? [{ d: 20 }] : [], start),
      kit.paint,
    );
  }
  for (const side of [-1, 1] as const) {
    const shape = onSide(gravelShoulder, side);
    const shoulder = strip(shape, { step: 2, vScale: 3, uMeters: 3 });
    addEdge(shoulder, shape);
    show(shoulder, kit.gravel);
    const verge = strip(onSide(vergeProfile, side), { step: 2, vScale: 6 });
    const verges = verge.attributes.position.count;
    verge.setAttribute(
      "aMix",
      new Float32BufferAttribute(
        Array.from({ length: verges }, () => [0, 0, 0.6, theme.id === "winter" ? 1 : 0]).flat(),
        4,
      ),
    );
    verge.setAttribute("aTint", new Float32BufferAttribute(new Float32Array(verges).fill(0.5), 1));
    verge.setAttribute("aWl", new Float32BufferAttribute(new Float32Array(verges).fill(50), 1));
    show(verge, ground.material);
  }
}

const renderer = new WebGLRenderer({ antialias: true });
// Without a graphics card, filtering ground that is seen edge-on would take minutes.
if (isSoftwareRenderer(rendererName(renderer.getContext()))) renderer.capabilities.getMaxAnisotropy = () => 1;
renderer.toneMapping = CustomToneMapping;
installToneMapping(colorGradeFor(theme.id));
renderer.setSize(innerWidth, innerHeight);
document.body.append(renderer.domElement);

const light = new WorldLight(renderer, scene, theme, async () => {});
await Promise.all([light.setup(false), query.has("bare") ? undefined : ground.loadPhotos(), photos.ready()]);
if (query.has("sun")) light.sunDir.copy(directionFromAngles(number("sun", 0), number("azimuth", 235)));
light.sun.target.position.set(0, 0, 0);
light.sun.position.copy(light.sunDir).multiplyScalar(200);

addGround();
addRoad();
if (query.has("rain")) kit.setWet(1);
kit.usePhotos(photos);
const camera = new PerspectiveCamera(62, innerWidth / innerHeight, 0.1, 9000);
const [x, y, z] = text("from", "10,2.4,1.8").split(",").map(Number);
const [toX, toY, toZ] = text("to", "20,1,1.5").split(",").map(Number);
camera.position.set(start.x + x, y, z);
camera.lookAt(start.x + toX, toY, toZ);
light.follow(camera.position, 0);
renderer.render(scene, camera);
document.title = "ready";
