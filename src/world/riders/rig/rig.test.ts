import {
  BoxGeometry,
  type BufferAttribute,
  BufferGeometry,
  Float32BufferAttribute,
  type InterleavedBufferAttribute,
  MeshStandardMaterial,
  type Object3D,
  PerspectiveCamera,
  Scene,
  Uint16BufferAttribute,
  Vector3,
} from "three";
import { expect, it } from "vitest";
import { countingRenderer, held } from "../../../../tests/tools/countingRenderer";
import { riderBodies } from "../../../../tests/tools/riderBodies";
import { setPedals } from "./pedals";
import { PosedBody } from "./posedBody";
import { type PoseTargets, stillTargets } from "./poseTargets";
import { riderFit } from "./riderFits";
import { RiderRig } from "./riderRig";
import { saddleSurface, saddleSurfaceAt } from "./saddleSurface";

const men = await riderBodies();
const fit = riderFit(men, 1, "road", 0)!;
const seated = (scale = 1): PoseTargets => {
  const at = (place: Vector3) => place.clone().multiplyScalar(scale);
  const targets = stillTargets({ hip: at(fit.stand), seat: at(fit.sit), wrist: at(fit.wrists.hoods), sway: 0.05 });
  setPedals(targets, { bb: at(fit.pedals.bb), crank: fit.pedals.crank * scale, pedalX: fit.pedals.pedalX * scale }, 2);
  return targets;
};

it("poses a larger body on a larger bike just the same", () => {
  const joints = [1, 1.05].map((scale) => {
    const body = new PosedBody(men);
    body.setScale(scale);
    body.pose(seated(scale));
    return ["Head", "hand_r", "calf_l", "ball_r"].flatMap((name) => body.bones.info(name).pos.toArray());
  });
  // Joints may differ a little: the foot stands on a pedal that is equally thick for riders of all sizes.
  expect(joints[1].map((value, i) => Math.abs(value - joints[0][i]) < 0.002)).not.toContain(false);
});

it("stands where it is told, lower only when a leg is too short", () => {
  const body = new PosedBody(men);
  const hips = (y: number) => {
    body.pose({ ...seated(), stand: 1, hip: new Vector3(0, y, -0.1) });
    return body.bones.info("thigh_l").pos.clone().add(body.bones.info("thigh_r").pos).multiplyScalar(0.5).y;
  };
  expect(hips(0.9)).toBeCloseTo(0.9);
  expect(hips(1.4)).toBeLessThan(1.2);
});

it("knows how far arms and legs reach", () => {
  const body = new PosedBody(men);
  expect(body.armReach(29)).toBeCloseTo(0.968, 3);
  expect(body.kneeAtBottom(new Vector3(0, 3, 0), fit.pedals)).toBe(0);
  expect(riderFit(men, 1, "road", 0)).toBe(fit);
});

it("says which joint a model lacks", async () => {
  const { scene, ...model } = await riderBodies();
  scene.getObjectByName("clavicle_r")!.name = "collar";
  expect(() => new PosedBody({ ...model, scene })).toThrow("Fahrermodell: Gelenk clavicle_r fehlt");
});

it("hangs gear on bones as one mesh for each material, and leaves nothing behind", () => {
  const renderer = countingRenderer();
  const [skin, cloth] = [new MeshStandardMaterial(), new MeshStandardMaterial()];
  const rig = new RiderRig(men, { material: skin });
  const { head } = men.frame;
  const box = (at: Vector3) => new BoxGeometry(0.02, 0.02, 0.02).translate(...at.toArray());
  rig.attachPivot("Head", box(head), cloth);
  const tail = rig.attachPivot("Head", box(head.clone().setZ(-0.3)), cloth, head);
  const [gear] = rig.wear();
  rig.pose(seated());
  const place = (vertex: number) => gear.getVertexPosition(vertex, new Vector3());
  rig.bones.skeleton.update();
  const headAt = rig.bones.info("Head").pos;
  expect(place(0).distanceTo(headAt)).toBeCloseTo(men.frame.head.distanceTo(rig.bones.info("Head").rest), 1);
  const before = place(24);
  tail.rotation.y = Math.PI / 2;
  rig.pose(seated());
  rig.bones.skeleton.update();
  expect(place(24).distanceTo(before)).toBeGreaterThan(0.3);

  const scene: Object3D = new Scene().add(rig.object);
  renderer.render(scene, new PerspectiveCamera());
  expect(renderer.info.render.calls).toBe(2);
  const near = renderer.info.render.triangles;
  renderer.info.reset();
  rig.useFarBody(true);
  renderer.render(scene, new PerspectiveCamera());
  expect(renderer.info.render.triangles).toBeLessThan(near / 3);
  rig.dispose();
  for (const { geos } of [men.low, men.far]) geos[0].dispose();
  for (const material of [skin, cloth]) material.dispose();
  expect(held(renderer)).toEqual({ geometries: 0, textures: 0, programs: 0 });
});

it("keeps a face from afar, and moves what lies on the skin with it", () => {
  const material = new MeshStandardMaterial();
  const rig = new RiderRig(men, { material, isFine: true });
  const age = rig.mesh.morphTargetDictionary![Object.keys(rig.mesh.morphTargetDictionary!)[2]];
  rig.mesh.morphTargetInfluences![age] = 0.7;
  for (const isFar of [true, true, false]) {
    rig.useFarBody(isFar);
    expect(rig.mesh.morphTargetInfluences).toEqual([0, 0, 0.7, 0, 0]);
  }
  // Every hundredth point of the skin, worn as a thing of its own.
  const { skinIndex, skinWeight, tpose } = men.hd.geos[0].attributes;
  const vertices = Array.from({ length: 60 }, (_, i) => 100 * i);
  const pick = (from: BufferAttribute | InterleavedBufferAttribute) =>
    vertices.flatMap((vertex) => Array.from({ length: from.itemSize }, (_, k) => from.getComponent(vertex, k)));
  const patch = new BufferGeometry()
    .setAttribute("skinIndex", new Uint16BufferAttribute(pick(skinIndex), 4))
    .setAttribute("skinWeight", new Float32BufferAttribute(pick(skinWeight), 4));
  const worn = rig.wearOnSkin(patch, pick(tpose), material);
  rig.pose(seated());
  rig.bones.skeleton.update();
  rig.mesh.morphTargetInfluences!.fill(0);
  for (const [i, vertex] of vertices.entries())
    expect(
      worn.getVertexPosition(i, new Vector3()).distanceTo(rig.mesh.getVertexPosition(vertex, new Vector3())),
    ).toBeLessThan(0.001);
  rig.dispose();
});

it("measures a saddle from end to end", () => {
  const surface = saddleSurface("road", "medium")!;
  expect(saddleSurface("road", "medium")).toBe(surface);
  const along = Array.from({ length: 35 }, (_, i) => i - 17).filter(
    (cm) => !Number.isNaN(saddleSurfaceAt(surface, 0, cm / 100)),
  );
  expect([along[0], along.at(-1)]).toEqual([-13, 13]);
  expect(Math.abs(surface.top)).toBeLessThan(0.005);
  expect([saddleSurfaceAt(surface, 0.095, 0), saddleSurfaceAt(surface, 0, 0.2)]).toEqual([NaN, NaN]);
});
