import { BoxGeometry, type Camera, Group, Mesh, MeshBasicMaterial, PerspectiveCamera, Vector3 } from "three";
import { expect, it, vi } from "vitest";
import type { Steps } from "../../../../core/steps";
import { builtLand } from "../../../terrain/tiles/landEnd";
import { LandmarkLod } from "./landmarkLod";
import { NearModels } from "./nearModels";

const material = new MeshBasicMaterial();
const placement = { kind: "burg", x: 0, y: 0, z: 0, yaw: 0, at: 0, lat: 100, r: 10 } as const;
const around = { roadM: 100, waterM: Infinity };

function model(sizeM: number, tick?: (timeS: number) => void): Group {
  const group = new Group().add(new Mesh(new BoxGeometry(sizeM, 2, 2), material));
  group.userData.tick = tick;
  return group;
}

function cameraAt(awayM: number, zoom = 1): PerspectiveCamera {
  const camera = new PerspectiveCamera();
  camera.position.set(0, 0, awayM);
  camera.zoom = zoom;
  camera.updateMatrixWorld();
  return camera;
}

const shown = (landmark: LandmarkLod, camera: Camera) => {
  landmark.update(camera);
  return landmark.levels.find(({ object }) => object.visible)?.object;
};

it.each([
  { sizeM: 5, farM: 900 },
  { sizeM: 14, farM: 1440 },
  { sizeM: 25, farM: 2100 },
  { sizeM: 26, farM: 2300 },
])("shows a model of $sizeM m up to $farM m", ({ sizeM, farM }) => {
  const landmark = new LandmarkLod(placement, model(sizeM), around);
  expect(landmark.far).toBeCloseTo(farM, 6);
  expect(shown(landmark, cameraAt(farM - 1))).toBe(landmark.low);
  expect(shown(landmark, cameraAt(farM + 1))).not.toBe(landmark.low);
  expect(shown(landmark, cameraAt(farM + 1, 2))).toBe(landmark.low);
});

it("lets a castle come down with its hill where the land ends, and never hang in the sky", () => {
  const { uLand, uLandFrom } = builtLand;
  const castle = new LandmarkLod({ ...placement, x: 1500, y: 160, z: 250 }, model(30), around);
  const camera = new PerspectiveCamera();
  const eye = new Vector3(200, 60, 250);
  const standWith = (risen: number) => {
    uLandFrom.value.set(-4, -4);
    uLand.value.fill(risen);
    camera.position.copy(eye);
    castle.see(camera);
    castle.standOnLand(eye);
    return castle.visible ? castle.matrixWorld.elements[13] : undefined;
  };
  try {
    expect(standWith(1)).toBe(160);
    const sinking = [0.5, 0.3, 0.1].map((risen) => standWith(risen)!);
    expect(sinking).toEqual(sinking.toSorted((one, other) => other - one));
    expect(sinking[0]).toBeLessThan(160);
    // Lower than the eye, so behind the horizon.
    expect(sinking[2]).toBeLessThan(60);
    expect(standWith(0)).toBeUndefined();
    eye.x = 800;
    expect(standWith(0)).toBe(160);
  } finally {
    uLand.value.fill(0);
  }
});

it("builds details near the camera, one model at a time and in pieces, and frees them again", () => {
  const landmarks = [0, 300].map((x) => new LandmarkLod({ ...placement, x }, model(30), around));
  const camera = cameraAt(2000);
  const log: string[] = [];
  const near = new NearModels(landmarks, camera, function* (landmark): Steps<Group> {
    const name = `${landmark.position.x}`;
    log.push(`${name} begins`);
    yield;
    log.push(`${name} ends`);
    return model(30);
  });
  const details = () => landmarks.map(({ high }) => high !== undefined);
  const moveTo = (awayM: number) => {
    camera.position.z = awayM;
    camera.updateMatrixWorld();
    for (let i = 0; i < 5; i++) near.work(Infinity);
  };
  moveTo(760);
  expect(details()).toEqual([false, false]);
  moveTo(600);
  expect(log).toEqual(["0 begins", "0 ends", "300 begins", "300 ends"]);
  const [first] = landmarks;
  expect(shown(first, camera)).toBe(first.low);
  moveTo(320);
  expect(shown(first, camera)).toBe(first.high);
  moveTo(1400);
  expect(shown(first, camera)).toBe(first.low);
  expect(details()).toEqual([true, true]);
  const freed = vi.fn();
  (first.high!.children[0] as Mesh).geometry.addEventListener("dispose", freed);
  moveTo(1600);
  expect(details()).toEqual([false, false]);
  expect(freed).toHaveBeenCalledOnce();
  expect(shown(first, cameraAt(100))).toBe(first.low);
});

it("keeps the simple model of whoever fails, and gives up what is left behind", () => {
  vi.useFakeTimers({ toFake: ["performance"] });
  vi.spyOn(console, "warn").mockImplementation(() => {});
  const landmarks = [0, 300].map((x) => new LandmarkLod({ ...placement, x }, model(30), around));
  const camera = cameraAt(100);
  const left = vi.fn();
  const near = new NearModels(landmarks, camera, function* (landmark): Steps<Group> {
    if (landmark === landmarks[0]) throw new Error("no stone left");
    try {
      for (; ; vi.advanceTimersByTime(10)) yield;
    } finally {
      left();
    }
  });
  near.work(performance.now() + 30);
  near.work(performance.now() + 30);
  expect(landmarks.map(({ high }) => high)).toEqual([undefined, undefined]);
  camera.position.z = 3000;
  near.work(performance.now() + 1);
  expect(left).toHaveBeenCalledOnce();
  expect(console.warn).toHaveBeenCalledOnce();
  vi.restoreAllMocks();
  vi.useRealTimers();
});

it("lets sails turn near and far, but not out of sight", () => {
  const times: string[] = [];
  const landmark = new LandmarkLod(
    placement,
    model(30, (timeS) => times.push(`low ${timeS}`)),
    around,
  );
  const move = (awayM: number, timeS: number) => {
    landmark.see(cameraAt(awayM));
    landmark.move(timeS);
  };
  move(700, 1);
  landmark.addHigh(model(30, (timeS) => times.push(`high ${timeS}`)));
  move(700, 2);
  move(300, 3);
  move(2400, 4);
  expect(times).toEqual(["low 1", "low 2", "high 3"]);
});
