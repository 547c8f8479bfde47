import { describe, expect, it } from "vitest";
import type { CameraMode, RouteGeometry } from "../../records";
import { RoutePath } from "../../routes/routePath";
import { CameraRig, cameraModes } from "./cameraRig";
import { distance, vec, type CameraInput, type CameraPose, type CameraWorld } from "./cameraRecords";
import { keepClear } from "./clearance";
import { FovKick } from "./fovKick";

const path = (steps: RouteGeometry["path"]["steps"], loop = false) =>
  new RoutePath({
    id: "road",
    loop,
    path: { type: "turtle", start: [0, 0], heading: 0, steps },
    elevation: [
      [0, 100],
      [1, 100],
    ],
  });
const winding = path([{ len: 300 }, { len: 60, turn: 90 }, { len: 200 }, { len: 60, turn: -90 }, { len: 900 }]);
const plain: CameraWorld = { ground: () => 99.7, ceiling: () => Infinity };

/** Rides on at 9 m/s, in frames of 60 a second. */
class Ride {
  readonly rig = new CameraRig();
  readonly input: CameraInput = {
    dt: 1 / 60,
    time: 0,
    mode: "chase",
    route: winding,
    distM: 50,
    lateralM: 1,
    speedMs: 9,
    cadenceRpm: 85,
    powerW: 200,
    headingRad: 0,
    leanRad: 0,
    intro: 1,
    orbit: false,
    rough: 0,
    calm: false,
    aspect: 16 / 9,
    kick: 0,
  };

  constructor(
    more: Partial<CameraInput> = {},
    private readonly world = plain,
  ) {
    Object.assign(this.input, more);
  }

  frame(): CameraPose {
    this.input.time += this.input.dt;
    this.input.distM += this.input.speedMs * this.input.dt;
    return this.rig.update(this.input, this.world);
  }

  for(seconds: number, watch: (pose: CameraPose) => void = () => {}): CameraPose {
    let pose = this.frame();
    for (let i = 1; i < seconds * 60; i++) {
      watch(pose);
      pose = this.frame();
    }
    return pose;
  }
}

describe("the camera", () => {
  it.each(cameraModes.filter((mode) => mode !== "tv"))(
    "keeps a steady picture through bends in the view %s",
    (mode: CameraMode) => {
      const ride = new Ride({ mode });
      ride.frame();
      const last = vec();
      let [first, jerkM] = [true, 0];
      ride.for(60, ({ pos }) => {
        if (!first) jerkM = Math.max(jerkM, distance(pos, last));
        first = false;
        Object.assign(last, pos);
        expect(pos.y).toBeGreaterThan(100.4);
      });
      // 9 m/s are 0.15 m a frame; outside of a bend a camera is faster.
      expect(jerkM).toBeLessThan(0.45);
    },
  );

  it("turns from behind the rider into their eyes, and hides them only there", () => {
    const ride = new Ride();
    expect(ride.for(2).hideSelf).toBe(false);
    ride.input.mode = "ego";
    const hidden: boolean[] = [];
    ride.for(2.2, ({ hideSelf, cut }) => {
      hidden.push(hideSelf);
      expect(cut).toBe(false);
    });
    expect(hidden.indexOf(true) / 60).toBeGreaterThan(0.5);
    expect(hidden.at(-1)).toBe(true);
  });

  it("cuts to television, first from a motorbike, and cuts back when that camera is far away", () => {
    const ride = new Ride();
    ride.for(1);
    ride.input.mode = "tv";
    const first = ride.frame();
    expect([first.cut, distance(first.pos, first.look) < 15]).toEqual([true, true]);
    let cuts = 0;
    ride.for(60, ({ cut }) => {
      if (cut) cuts++;
    });
    expect(cuts).toBeGreaterThan(3);
  });

  it("goes below a bridge where there is room, and stays within a tunnel and between the barriers at the line", () => {
    const under = (deckY: number) => {
      const pos = vec(0, 101.9, 0);
      keepClear(pos, { ground: () => 99, ceiling: () => deckY }, { roadY: 100, riderY: 100, inTunnel: false });
      return pos.y;
    };
    expect([under(103), under(102.4)]).toEqual([expect.closeTo(101.8, 5), expect.closeTo(104.9, 5)]);
    const tunnel = path([{ len: 200 }, { len: 400, tunnel: true }, { len: 200 }]);
    new Ride({ route: tunnel, distM: 260, mode: "high" }).for(20, ({ pos }) => {
      expect(Math.abs(pos.z)).toBeLessThanOrEqual(5.61);
      expect(pos.y).toBeLessThanOrEqual(104.61);
    });
    new Ride({ route: tunnel, distM: 12, speedMs: 0, orbit: true }).for(35, ({ pos }) =>
      expect(Math.abs(pos.z)).toBeLessThan(6.3),
    );
  });

  it("gets its room back gently when a rider rolls out of the finish", () => {
    const ride = new Ride({ distM: 30, speedMs: 0, lateralM: 1.9, orbit: true });
    // Waits until the circling camera is beside the rider.
    let lastZ = ride.for(8).pos.z;
    ride.input.speedMs = 6;
    ride.for(5, ({ pos: { z } }) => {
      expect(Math.abs(z - lastZ) * 60).toBeLessThan(3);
      lastZ = z;
    });
    expect(lastZ).toBeGreaterThan(7);
  });

  it("flies in on the side where nothing hides the rider, and comes closer when something does", () => {
    // Everything to the right of the road is hidden.
    const forest: CameraWorld = { ...plain, blocked: (from, to) => (to.z > 3 ? 2 : Infinity) };
    const ride = new Ride({ speedMs: 0, intro: 0 }, forest);
    expect(ride.frame().pos.z).toBeLessThan(-5);
    // On television, the fly-in would lead over the rider's head. The camera looks between and over the companions
    // ahead instead, also while everybody sets off.
    const start = new Ride({ speedMs: 0, intro: 0.6, mode: "tv" });
    start.for(3);
    start.input.speedMs = 6;
    const { pos } = start.for(3);
    expect([pos.x - start.input.distM > 4, Math.abs(pos.z - 1) < 0.5, pos.y > 102]).toEqual([true, true, true]);
    const walled = new Ride({ speedMs: 0 }, { ...plain, blocked: () => 2.5 }).for(2);
    expect(distance(walled.pos, vec(50, 101.2, 1))).toBeLessThan(2.2);
  });

  it.each(cameraModes)("finds back after a broken value in the view %s", (mode) => {
    const ride = new Ride({ mode });
    ride.for(1);
    const {
      input: { distM },
    } = ride;
    for (const name of ["time", "distM", "lateralM", "speedMs", "powerW", "headingRad", "leanRad"] as const) {
      const { [name]: before } = ride.input;
      ride.input[name] = NaN;
      ride.frame();
      ride.input[name] = before;
      ride.input.distM = distM;
    }
    const { pos, look, fov, roll } = ride.frame();
    expect([pos.x + pos.y + pos.z, look.x + look.y + look.z, fov, roll].every(Number.isFinite)).toBe(true);
  });

  it("is calm for those who want it", () => {
    const kick = new FovKick();
    kick.update(1, false, 1 / 60);
    kick.update(0, false, 0.18);
    expect(kick.degrees()).toBeCloseTo(4, 5);
    kick.update(0.5, true, 0.01);
    expect(kick.degrees()).toBe(0);
  });
});
