import { DirectionalLight, PerspectiveCamera, Scene, type SkinnedMesh, Vector3 } from "three";
import { expect, it, vi } from "vitest";
import { countingRenderer } from "../../../../tests/tools/countingRenderer";
import { riderBodies } from "../../../../tests/tools/riderBodies";
import { whole } from "../../../core/steps";
import { BikeBuildCache } from "../bikes/cache/bikeBuildCache";
import { bikeMaterials } from "../bikes/bikeMaterials";
import { bikeSamples } from "../bikes/jointedBike";
import { botLooks, defaultLook } from "../looks";
import { bodySamples } from "../figure/bodySamples";
import { ghostMaterial } from "../figure/ghostMaterial";
import { RiderAvatar } from "./riderAvatar";
import { stillPose } from "./stillPose";

const bodies = await riderBodies();
const riding = { ...stillPose(), cadenceRpm: 80, crankRad: Math.PI / 2 };

/** Where a real body's joint is. */
function joint(figure: RiderAvatar, name: string): Vector3 | undefined {
  let found: Vector3 | undefined;
  figure.root.traverse((part) => {
    const bone = (part as Partial<SkinnedMesh>).skeleton?.bones.find((each) => each.name === name);
    if (bone) found = new Vector3().setFromMatrixPosition(bone.matrixWorld).multiplyScalar(part.parent!.scale.x);
  });
  return found;
}

it("rides the classic bike when another can't be built, with hands and feet in their places", () => {
  const complaint = vi.spyOn(console, "error").mockImplementation(() => {});
  const bikes = new BikeBuildCache({
    schedule: null,
    build: () => {
      throw new Error("no bike today");
    },
  });
  for (const label of ["Lena", "Jonas"]) {
    const figure = new RiderAvatar(botLooks[0], { label }, { bodies, bikes });
    figure.update(riding, 0.1);
    expect(complaint).toHaveBeenCalledOnce();
    complaint.mockClear();
    expect(joint(figure, "hand_l")!.distanceTo(new Vector3(0.2, 0.97, 0.49))).toBeLessThan(0.05);
    expect(joint(figure, "ball_l")!.distanceTo(new Vector3(0.12, 0.31, 0.09))).toBeLessThan(0.05);
    expect([figure.bikeLevel, figure.setBikeLevel("far")]).toEqual([undefined, false]);
    figure.dispose();
  }
  complaint.mockRestore();
});

it("is a simple figure when a body lacks a joint", () => {
  const complaint = vi.spyOn(console, "error").mockImplementation(() => {});
  const scene = bodies.scene.clone();
  const figure = new RiderAvatar(
    botLooks[0],
    { label: "Jonas" },
    { bodies: { ...bodies, scene }, bikes: new BikeBuildCache({ schedule: null }) },
  );
  figure.update(riding, 0.1);
  expect(complaint).toHaveBeenCalledOnce();
  expect(joint(figure, "hand_l")).toBeUndefined();
  figure.dispose();
  complaint.mockRestore();
});

it("links no shader when somebody joins whose like was prepared", () => {
  const renderer = countingRenderer();
  renderer.shadowMap.enabled = true;
  const [scene, sun, camera, ghost] = [new Scene(), new DirectionalLight(), new PerspectiveCamera(), ghostMaterial()];
  sun.castShadow = true;
  camera.position.set(0, 1, 4);
  const samples = [whole(bodySamples(bodies, ghost)), bikeSamples(Object.values(bikeMaterials))];
  scene.add(sun, ...samples.map(({ root }) => root));
  const bikes = new BikeBuildCache({ schedule: null });
  const own = new RiderAvatar(defaultLook, {}, { bodies, bikes });
  scene.add(own.root);
  renderer.compile(scene, camera);
  renderer.render(scene, camera);
  const prepared = new Set(renderer.info.programs);

  const riders = [{ label: "Lena" }, { label: "Jonas" }, { ghost }].map(
    (options) => new RiderAvatar(botLooks[1], options, { bodies, bikes }),
  );
  scene.add(...riders.map(({ root }) => root));
  renderer.render(scene, camera);
  expect(
    renderer.info
      .programs!.filter((program) => !prepared.has(program))
      .map(({ name, cacheKey }) => `${name} ${cacheKey.slice(0, 60)}`),
  ).toEqual([]);
  for (const thing of [own, ...riders, ...samples, bikes, ghost]) thing.dispose();
});

it("lets go of a ride that is over: bodies would keep its renderer, and with that its whole world", () => {
  const renderer = countingRenderer();
  const [scene, ghost] = [new Scene(), ghostMaterial()];
  const samples = whole(bodySamples(bodies, ghost));
  const rider = new RiderAvatar(defaultLook, {}, { bodies, bikes: new BikeBuildCache({ schedule: null }) });
  const heldBy = () =>
    bodies.hd.geos.flatMap(
      (geometry) => (geometry as unknown as { _listeners?: { dispose?: unknown[] } })._listeners?.dispose ?? [],
    ).length;
  renderer.render(scene.add(samples.root, rider.root), new PerspectiveCamera());
  expect(heldBy()).toBeGreaterThan(0);
  for (const thing of [rider, samples, ghost, renderer]) thing.dispose();
  expect(heldBy()).toBe(0);
});
