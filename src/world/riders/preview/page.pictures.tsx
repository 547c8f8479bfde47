// Riders in a studio, several views on one sheet.
import {
  CircleGeometry,
  Color,
  CustomToneMapping,
  DirectionalLight,
  Mesh,
  MeshStandardMaterial,
  type Object3D,
  PCFShadowMap,
  PerspectiveCamera,
  PMREMGenerator,
  Scene,
  Vector3,
  WebGLRenderer,
} from "three";
import { RoomEnvironment } from "three/addons/environments/RoomEnvironment.js";
import type { BikeType } from "../../../core/settings";
import { colorGradeFor } from "../../nature/air/colorGrade";
import { installToneMapping } from "../../nature/air/toneMapping";
import type { AvatarOptions, AvatarPose, BikeLevel } from "../../records";
import { applyBikePose, disposeBikeInstance, type BikePose } from "../bikes/bikeParts";
import type { BikeLook, BikeParts } from "../bikes/bikeRecords";
import { BikeBuildCache } from "../bikes/cache/bikeBuildCache";
import { bikeModelFiles } from "../bikes/models/bikeModelFiles";
import { buildProceduralBike } from "../bikes/road/buildProceduralBike";
import { loadRiderModels } from "../body/loadRiderModels";
import { ghostMaterial } from "../figure/ghostMaterial";
import { shadowTexture } from "../figure/shadowShapes";
import { RiderAvatar } from "../avatar/riderAvatar";
import { botLooks, defaultLook, kitPatterns, lookWithPattern, oncomingLooks, type RiderLook } from "../looks";

interface View {
  /** Degrees around the rider: 0 from the front, 90 from the rider's left. */
  turn: number;
  heightM?: number;
  awayM?: number;
  /** What the camera looks at. */
  at?: readonly [x: number, y: number, z: number];
  daylight?: number;
  thing: () => { object: Object3D; dispose: () => void };
}

const [bodies] = await Promise.all([loadRiderModels(), bikeModelFiles.loadBikeModels()]);
const real = bodies && { bodies, bikes: new BikeBuildCache() };

const blob = shadowTexture();

function rider(
  pose: Partial<AvatarPose> = {},
  look: RiderLook = defaultLook,
  options: AvatarOptions = {},
  daylight = 1,
  level: BikeLevel = "medium",
): View["thing"] {
  return () => {
    const figure = new RiderAvatar(look, { blob, ...options }, real);
    while (real && real.bikes.stats.queued > 0) real.bikes.pump(100);
    figure.setBikeLevel(level);
    // Makes the plain shadow as faint as in a ride with real shadows, since there are real ones here, too.
    figure.setBlobShadow(0.32);
    figure.setEnvironment(null, daylight);
    const still: AvatarPose = {
      x: 0,
      y: 0,
      z: 0,
      yaw: 0,
      pitch: 0,
      lean: 0,
      cadenceRpm: 80,
      speedMs: 8,
      powerW: 180,
      crankRad: 0,
      wheelRad: 0,
      standing: false,
    };
    for (let i = 0; i < 60; i++) figure.update({ ...still, ...pose }, 0.1);
    return { object: figure.root, dispose: () => figure.dispose() };
  };
}

function bike(look: BikeLook & { detail: string }, pose: BikePose = { crank: 0.9, wheel: 0.3 }): View["thing"] {
  return () => {
    const steps = buildProceduralBike(look);
    let step = steps.next();
    while (!step.done) step = steps.next();
    applyBikePose(step.value, pose);
    return { object: step.value.root, dispose: () => disposeBikeInstance(step.value as BikeParts) };
  };
}

const red = { color: 0xc8281e, detail: "high" };
const turns = (count: number) => Array.from({ length: count }, (_, i) => (i / count) * 2 * Math.PI);
const everyBike: readonly BikeType[] = ["road", "aero", "gravel", "cruiser", "stadtrad", "mamachari", "beach"];
const names = ["Lena", "Jonas", "Mara", "Tarek"];
const figures = ["m", "w"] as const;
/** Hard work up a hill. */
const standing = { standing: true, powerW: 450, speedMs: 4 };
const holds: Partial<AvatarPose>[] = [{}, { drops: 1 }, { tuck: 1, speedMs: 16 }, standing, { barRad: 0.35 }];
const head = { awayM: 1.1, at: [0, 1.5, 0.2] } as const;
const sheets: Record<string, View[][]> = {
  around: [
    [90, 270, 40],
    [0, 180, 215],
  ].map((row) => row.map((turn) => ({ turn, thing: rider({ crankRad: 0.6 }) }))),
  every: figures.map((figure) =>
    everyBike.map((bikeType) => ({
      turn: 70,
      awayM: 6.2,
      thing: rider({ crankRad: 1.2 }, defaultLook, { figure, bikeType }),
    })),
  ),
  // One turn of the cranks: as the camera follows, from the side, and standing.
  cranks: [
    { turn: 180, heightM: 0.8, pose: { drops: 1 } },
    { turn: 90, pose: {} },
    { turn: 180, heightM: 0.8, pose: standing },
  ].map(({ pose, ...view }) =>
    turns(8).map((crankRad) => ({ ...view, awayM: 4.9, thing: rider({ ...pose, crankRad }) })),
  ),
  hands: [
    ...figures.map((figure) =>
      holds.map((pose) => ({
        turn: 65,
        awayM: 4.4,
        thing: rider({ crankRad: 1.9, ...pose }, defaultLook, { figure }),
      })),
    ),
    holds.map((pose) => ({ turn: 50, awayM: 1.2, at: [0.15, 0.9, 0.4], thing: rider({ crankRad: 1.9, ...pose }) })),
  ],
  kits: [
    kitPatterns.map((pattern, i) => ({
      turn: 150,
      thing: rider({ crankRad: i }, lookWithPattern(defaultLook, pattern)),
    })),
    [...botLooks, oncomingLooks[0]].map((look, i) => ({
      turn: 50,
      thing: rider({ crankRad: i }, look, { label: names[i % 4] }),
    })),
  ],
  heads: [
    [{ turn: 35 }, { turn: 90 }, { turn: 200, heightM: 0.4 }].map((view) => ({ ...view, ...head, thing: rider() })),
    ["Lena", "Tarek", "Mara"].map((label, i) => ({
      turn: [30, 60, 215][i],
      ...head,
      thing: rider({}, botLooks[i], { label, size: 1, ...(i === 2 && { hairStyle: "ponytail" }) }),
    })),
  ],
  bikes: [
    [
      { turn: 270, thing: bike(red) },
      { turn: 90, thing: bike({ ...red, color: 0xe6e8ea, tanWalls: true, accent: 0x1e6fd6 }) },
      { turn: 220, thing: bike({ ...red, color: 0x1f5f4a, tape: 0xf2f2f2 }, { crank: 2, wheel: 0, steer: 0.4 }) },
    ],
    [
      { turn: 270, thing: bike({ ...red, detail: "medium" }) },
      { turn: 310, thing: bike({ ...red, detail: "medium" }) },
      { turn: 310, thing: bike({ ...red, detail: "low" }) },
    ],
  ].map((row) => row.map((view) => ({ ...view, awayM: 3, at: [0, 0.5, 0] as const }))),
  parts: [
    [
      { turn: 265, awayM: 0.9, at: [0, 0.3, -0.3], thing: bike(red) },
      { turn: 215, awayM: 0.9, at: [0, 0.95, 0.42], thing: bike(red) },
    ],
    [
      { turn: 300, awayM: 0.8, at: [0, 0.95, -0.3], heightM: 0.3, thing: bike(red) },
      { turn: 60, awayM: 0.9, at: [0, 0.34, 0.5], thing: bike(red) },
    ],
  ],
  night: [
    [0.05, 0.05, 1].map((daylight, i) => ({
      turn: 50,
      daylight,
      thing: rider({}, [botLooks[0], defaultLook, defaultLook][i], i === 2 ? { ghost: ghostMaterial() } : {}, daylight),
    })),
  ],
};

const asked = new URLSearchParams(location.search);
/** Views given by hand: `?views=[[{"turn":90,"pose":{"crankRad":1}}]]`. */
const own = (
  JSON.parse(asked.get("views") ?? "[]") as (Omit<View, "thing"> & {
    pose?: Partial<AvatarPose>;
    options?: AvatarOptions;
    look?: number;
    level?: BikeLevel;
  })[][]
).map((row) =>
  row.map(({ pose, options, look = -1, level, ...view }): View => ({
    ...view,
    thing: rider(pose, botLooks[look] ?? defaultLook, options, view.daylight, level),
  })),
);
const rows = own.length > 0 ? own : sheets[asked.get("sheet") ?? "around"];
const [width, height] = [Math.floor(innerWidth / rows[0].length), Math.floor(innerHeight / rows.length)];
const sheet = Object.assign(document.createElement("canvas"), { width: innerWidth, height: innerHeight });
document.body.append(sheet);
const renderer = new WebGLRenderer({ antialias: true });
renderer.setSize(width, height);
renderer.toneMapping = CustomToneMapping;
installToneMapping(colorGradeFor("lake"));
renderer.shadowMap.enabled = true;
renderer.shadowMap.type = PCFShadowMap;

const scene = new Scene();
scene.background = new Color(0x9aa4ae);
scene.environment = new PMREMGenerator(renderer).fromScene(new RoomEnvironment(), 0.04).texture;
const sun = new DirectionalLight(0xfff4e0, 2.6);
sun.position.set(3, 5, 2.5);
sun.castShadow = true;
sun.shadow.mapSize.set(2048, 2048);
sun.shadow.normalBias = 0.01;
Object.assign(sun.shadow.camera, { left: -2, right: 2, top: 2, bottom: -2, near: 1, far: 12 });
const floor = new Mesh(
  new CircleGeometry(30, 64).rotateX(-Math.PI / 2),
  new MeshStandardMaterial({ color: 0x7d838a, roughness: 0.95 }),
);
floor.receiveShadow = true;
scene.add(sun, floor);

for (const [row, views] of rows.entries()) {
  for (const [
    column,
    { turn, heightM = 0.35, awayM = 3.9, at = [0, 0.82, 0], daylight = 1, thing },
  ] of views.entries()) {
    const { object, dispose } = thing();
    scene.add(object);
    scene.environmentIntensity = 0.5 * daylight;
    sun.intensity = 2.6 * daylight;
    (scene.background as Color).set(daylight < 0.5 ? 0x0b0e14 : 0x9aa4ae);
    const camera = new PerspectiveCamera(32, width / height, 0.05, 100);
    const middle = new Vector3(...at);
    const angle = (turn * Math.PI) / 180;
    camera.position.set(Math.sin(angle) * awayM, heightM, Math.cos(angle) * awayM).add(middle);
    camera.lookAt(middle);
    renderer.render(scene, camera);
    sheet.getContext("2d")!.drawImage(renderer.domElement, column * width, row * height);
    scene.remove(object);
    dispose();
  }
}
document.title = "ready";
