import {
  type BufferGeometry,
  DataTexture,
  Group,
  Mesh,
  type MeshBasicMaterial,
  MeshStandardMaterial,
  PerspectiveCamera,
  Scene,
  SkinnedMesh,
  Vector3,
} from "three";
import { expect, it } from "vitest";
import { countingRenderer, held } from "../../../../tests/tools/countingRenderer";
import type { AvatarPose, RiderFigure } from "../../records";
import { botLooks, defaultLook } from "../looks";
import { RiderAvatar } from "../avatar/riderAvatar";
import { BlobShadow } from "./blobShadow";
import { ghostMaterial } from "./ghostMaterial";
import { helmetShellPoint, inHelmetVent } from "./helmetShell";
import { standsUp } from "../avatar/pedalling";
import { riderFillUniform } from "./riderFill";
import { watchRider } from "./seeThrough";
import { shadowShapes } from "./shadowShapes";

const blob = new DataTexture(new Uint8Array(4));
const riding: AvatarPose = {
  x: 0,
  y: 0,
  z: 0,
  yaw: 0,
  pitch: 0,
  lean: 0,
  cadenceRpm: 80,
  speedMs: 8,
  crankRad: 0,
  wheelRad: 0,
  standing: false,
};

const shadowOf = (figure: RiderFigure) => figure.root.children[1] as Mesh<BufferGeometry, MeshBasicMaterial>;
const meshOf = (figure: RiderFigure) => figure.root.getObjectByProperty("isSkinnedMesh", true) as SkinnedMesh;
/** Joints in the order in which the figure has them: right side, then left. */
function places(figure: RiderFigure) {
  const at = meshOf(figure).skeleton.bones.map((bone) => new Vector3().setFromMatrixPosition(bone.matrixWorld));
  const side = (first: number) => ({
    shoulder: at[first],
    elbow: at[first + 1],
    hand: at[first + 2],
    hip: at[first + 3],
    knee: at[first + 4],
    foot: at[first + 5],
  });
  return { right: side(7), left: side(13) };
}
/** 180° is a straight leg. */
const kneeAngle = ({ hip, knee, foot }: { hip: Vector3; knee: Vector3; foot: Vector3 }) =>
  (hip.clone().sub(knee).angleTo(foot.clone().sub(knee)) * 180) / Math.PI;

it("pedals with feet on the pedals and knees that bend forward", () => {
  const figure = new RiderAvatar(defaultLook, {});
  figure.update(riding, 0.1);
  const { left, right } = places(figure);
  expect(left.foot.y).toBeCloseTo(0.27 + 0.1725);
  expect(right.foot.y).toBeCloseTo(0.27 - 0.1725);
  expect(kneeAngle(left)).toBeLessThan(kneeAngle(right) - 40);
  for (let crankRad = 0; crankRad < 6.3; crankRad += 0.3) {
    for (const standing of [false, true]) {
      for (let i = 0; i < 40; i++) figure.update({ ...riding, crankRad, standing }, 0.1);
      for (const leg of Object.values(places(figure))) {
        expect(leg.knee.z).toBeGreaterThan((leg.hip.z + leg.foot.z) / 2);
        expect(leg.foot.distanceTo(new Vector3(leg.foot.x, 0.27, -0.09))).toBeCloseTo(0.1725);
      }
    }
  }
  figure.dispose();
});

it.each([
  { how: "on the hoods", pose: {} },
  { how: "in the drops", pose: { drops: 1 } },
  { how: "tucked", pose: { tuck: 1 } },
  { how: "standing", pose: { standing: true } },
])("holds the bar $how", ({ pose }) => {
  const figure = new RiderAvatar(botLooks[0], { label: "Lena" });
  for (let i = 0; i < 40; i++) figure.update({ ...riding, ...pose }, 0.1);
  for (const { shoulder, hand, elbow } of Object.values(places(figure))) {
    expect(shoulder.distanceTo(hand)).toBeLessThan(0.29 + 0.28);
    expect(elbow.distanceTo(hand)).toBeCloseTo(0.28, 2);
  }
  figure.dispose();
});

it("turns the pedals by itself unless it is told how", () => {
  const figure = new RiderAvatar(defaultLook, {});
  const crank = () => meshOf(figure).skeleton.bones[4].rotation.x;
  const { crankRad: _, wheelRad: __, ...free } = riding;
  const before = crank();
  figure.update(free, 0);
  expect(crank()).toBe(before);
  figure.update(free, 0.5);
  expect(crank() - before).toBeCloseTo((80 / 60) * 2 * Math.PI * 0.5);
  figure.update({ ...free, crankRad: 2 }, 0.5);
  expect(crank()).toBe(2);
  figure.dispose();
});

it.each([
  [false, 400, 80, false],
  [false, 420, 80, true],
  [false, 340, 70, true],
  [true, 301, 80, true],
  [true, 300, 80, false],
  [true, 900, 29, false],
])("standing %s at %i W and %i rpm: then %s", (isStanding, powerW, cadenceRpm, stands) => {
  expect(standsUp(isStanding, powerW, cadenceRpm)).toBe(stands);
});

it("costs two draw calls a rider, shares what is alike and leaves nothing behind", () => {
  const renderer = countingRenderer();
  const scene = new Scene();
  const ghost = ghostMaterial();
  const figures = [
    new RiderAvatar(defaultLook, { blob }),
    new RiderAvatar(defaultLook, { blob, ghost }),
    ...Array.from(
      { length: 8 },
      (_, i) => new RiderAvatar(botLooks[i % 4], { blob, label: ["Lena", "Jonas", "Mara", "Tarek"][i % 4] }),
    ),
  ];
  for (const { root } of figures) scene.add(root);
  const camera = new PerspectiveCamera();
  camera.position.set(0, 1, 6);
  renderer.render(scene, camera);
  expect(renderer.info.render.calls).toBe(19);
  expect(renderer.info.render.triangles).toBeLessThan(200_000);
  expect(new Set(figures.map((figure) => meshOf(figure).geometry)).size).toBe(5);
  for (const figure of figures) figure.dispose();
  ghost.dispose();
  blob.dispose();
  expect(held(renderer)).toEqual({ geometries: 0, textures: 0, programs: 0 });
});

it("shows a ghost in its own material alone, without shadow", () => {
  const ghost = ghostMaterial();
  const figure = new RiderAvatar(defaultLook, { ghost, blob });
  const meshes: Mesh[] = [];
  figure.root.traverse((part) => {
    if (part instanceof Mesh) meshes.push(part);
  });
  expect(meshes.map(({ material, castShadow }) => [material === ghost, castShadow])).toEqual([[true, false]]);
  figure.dispose();
});

it("lights riders at night and not by day", () => {
  const figure = new RiderAvatar(defaultLook, {});
  const strengths = [0, 0.375, 1].map((daylight) => {
    figure.setEnvironment!(null, daylight);
    return riderFillUniform.value.w;
  });
  expect(strengths).toEqual([0.36, expect.closeTo(0.18), 0]);
  expect(meshOf(figure).material).toBeInstanceOf(MeshStandardMaterial);
  figure.dispose();
});

it("draws the outline from both tyres away from the sun, however the bike heads, leans and climbs", () => {
  const figure = new RiderAvatar(defaultLook, { blob });
  figure.setBlobSun(1, 0, 3);
  for (const yaw of [0, 1, 2.5]) {
    figure.update({ ...riding, yaw, lean: 0.4 }, 0);
    figure.root.updateMatrixWorld(true);
    const {
      matrixWorld,
      geometry: {
        attributes: { position },
      },
    } = shadowOf(figure);
    // Corners of the outline from the side: rear and front, first on the road, then at the height of the head.
    const corners = [4, 5, 6, 7].map((vertex) =>
      new Vector3().fromBufferAttribute(position, vertex).applyMatrix4(matrixWorld),
    );
    const [
      {
        across: [rear, front],
        up: [low, high],
      },
      ahead,
    ] = [shadowShapes.side, new Vector3(Math.sin(yaw), 0, Math.cos(yaw))];
    for (const [i, [along, up]] of [
      [rear, low],
      [front, low],
      [rear, high],
      [front, high],
    ].entries()) {
      // Shadows are told as 3 m long for 1.5 m of height, so each metre of height gives two of shadow.
      expect(
        corners[i].distanceTo(
          ahead
            .clone()
            .multiplyScalar(along)
            .add(new Vector3(2 * up, 0.03, 0)),
        ),
      ).toBeLessThan(0.0001);
    }
  }
  figure.dispose();
});

it("knows where both outlines of a shadow lie on each other, or the road would be black there", () => {
  const shadow = new BlobShadow(blob, new Group());
  const { position, beside } = shadow.mesh.geometry.attributes;
  for (const [x, z] of [
    [0, 1],
    [0.3, -0.954],
    [-0.8, 0.6],
  ]) {
    shadow.setSun(x, z, 3);
    const [rear, front, high] = [4, 5, 6].map((vertex) => new Vector3().fromBufferAttribute(position, vertex));
    for (const vertex of [8, 9, 10, 11]) {
      const inSide = rear
        .clone()
        .addScaledVector(front.clone().sub(rear), beside.getX(vertex))
        .addScaledVector(high.clone().sub(rear), beside.getY(vertex));
      expect(inSide.distanceTo(new Vector3().fromBufferAttribute(position, vertex))).toBeLessThan(0.001);
    }
  }
  shadow.dispose();
});

it("keeps the veil in a leaning bike's wheels when the light changes", () => {
  const shadow = new BlobShadow(blob, new Group());
  const { position, color } = shadow.mesh.geometry.attributes;
  shadow.place({ z: 0.3 }, true);
  const wheels = () => [...position.array.slice(-24), ...color.array.slice(-32)];
  const before = wheels();
  shadow.show(0.75);
  shadow.setSun(1, 0, 3);
  expect(wheels()).toEqual(before);
  shadow.dispose();
});

it("takes the shadow along when somebody fades who rides between the camera and the rider", () => {
  const figure = new RiderAvatar(defaultLook, { blob });
  const { material } = shadowOf(figure);
  figure.setBlobShadow(0.6);
  watchRider(new Vector3(), 0, new Vector3(0, 2, -5));
  const darkness = [
    [0, -2],
    [0, 2],
    [2, -2],
    [0, -2],
    [0, -8],
  ].map(([x, z]) => {
    figure.update({ ...riding, x, z }, 0);
    return material.opacity;
  });
  watchRider(null);
  figure.update(riding, 0);
  expect([...darkness, material.opacity]).toEqual([0, 0.6, 0.6, 0, 0, 0.6]);
  figure.dispose();
});

it("cuts vents into the helmet, with a bridge between the middle ones", () => {
  expect(
    [
      [12, 0],
      [12, -10],
      [-30, -10],
      [20, 0],
      [45, 40],
    ].map(([lateral, along]) => inHelmetVent(lateral, along)),
  ).toEqual([true, false, true, false, false]);
  const head = new Vector3(0, 1.5, 0);
  expect(helmetShellPoint(0, 0, 1, head).toArray()).toEqual([0, expect.closeTo(1.63), expect.closeTo(-0.008)]);
  expect(helmetShellPoint(0, -Math.PI / 2, 1, head).z).toBeCloseTo(-0.19);
});
