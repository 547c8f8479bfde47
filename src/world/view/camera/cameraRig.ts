import { smoothUnit } from "../../../core/easing";
import { clamp, finiteOr } from "../../../core/numbers";
import type { CameraMode, RoutePoint } from "../../records";
import {
  distance,
  mixVec,
  resetWish,
  setVec,
  vec,
  type CameraInput,
  type CameraPose,
  type CameraWorld,
  type Subject,
  type Vec,
  type Wish,
} from "./cameraRecords";
import { holdInTunnel, keepClear, pullIn, type Clearance } from "./clearance";
import { EgoView, SideView } from "./closeViews";
import { FlyIn } from "./flyIn";
import { FollowView } from "./followView";
import { FovKick } from "./fovKick";
import { clampLean, curveLean } from "./roadView";
import { eased, Spring, YawSpring } from "./spring";
import { TvDirector } from "./tvDirector";
import { ViewBlend } from "./viewBlend";

/** All views, in the order in which riders switch through them. */
export const cameraModes: readonly CameraMode[] = ["chase", "close", "ego", "high", "tv", "side"];

const jumpM = 40;

const shakeNoise = (t: number, phase: number, hz: number) => {
  const turns = 6.283 * hz * t;
  return (
    0.5 * Math.sin(turns + phase) +
    0.3 * Math.sin(1.618 * turns + 2.3 * phase) +
    0.2 * Math.sin(2.718 * turns + 3.7 * phase)
  );
};

/** Replaces broken values by 0, since one of them would lead the camera astray for the rest of the ride. */
function sound(input: CameraInput): CameraInput {
  const { time, distM, lateralM, speedMs, cadenceRpm, powerW, headingRad, leanRad } = input;
  if (Number.isFinite(time + distM + lateralM + speedMs + cadenceRpm + powerW + headingRad + leanRad)) return input;
  return {
    ...input,
    time: finiteOr(time, 0),
    distM: finiteOr(distM, 0),
    lateralM: finiteOr(lateralM, 0),
    speedMs: finiteOr(speedMs, 0),
    cadenceRpm: finiteOr(cadenceRpm, 0),
    powerW: finiteOr(powerW, 0),
    headingRad: finiteOr(headingRad, 0),
    leanRad: finiteOr(leanRad, 0),
  };
}

const shift = (place: Vec, x: number, y: number, z: number) => setVec(place, place.x + x, place.y + y, place.z + z);

/** Places the camera for each frame of a ride: smoothly, out of the ground, and with the rider in sight. */
export class CameraRig {
  readonly #pose: CameraPose = { pos: vec(), look: vec(), roll: 0, fov: 60, hideSelf: false, cut: false };
  readonly #wish: Wish = {
    pos: vec(),
    look: vec(),
    lock: { on: false, x: 0, z: 0, lengthM: 0 },
    feed: { on: false, x: 0, z: 0 },
    stiffness: 6,
    lookRate: 9,
    roll: 0,
    fov: 60,
    fovRate: 2,
    snap: false,
    hideSelf: false,
    cut: false,
    minAboveM: 1,
    roadY: 0,
    inTunnel: false,
    shakeM: 0,
    bob: vec(),
    avoidsScenery: true,
  };
  readonly #yaw = new YawSpring();
  readonly #follow = new FollowView(this.#yaw);
  readonly #ego = new EgoView(this.#yaw);
  readonly #side = new SideView();
  readonly #tv = new TvDirector();
  readonly #flyIn = new FlyIn();
  readonly #blend = new ViewBlend();
  readonly #kick = new FovKick();
  readonly #lean = new Spring();
  readonly #axes = [new Spring(), new Spring(), new Spring()] as const;
  readonly #look = vec();
  #roll = 0;
  #fov = 60;
  #ready = false;
  #lastMode: CameraMode | undefined;
  #lastOrbit = false;
  #accel = 0;
  #accelSlow = 0;
  #lastMs = 0;
  #geoMs = 0;
  #crankRad = 0;
  readonly #lastWant = vec();
  readonly #wantVelocity = vec();
  readonly #lastRider = vec();
  readonly #rider = vec();
  readonly #head = vec();
  readonly #flyPos = vec();
  readonly #pos = vec();
  readonly #point: RoutePoint = { x: 0, z: 0, dirX: 0, dirZ: 0, alt: 0, grade: 0 };
  readonly #clearance: Clearance = { roadY: 0, riderY: 0, inTunnel: false };
  #subject: Subject | undefined;

  update(given: CameraInput, world: CameraWorld): CameraPose {
    const input = sound(given);
    const subject = this.#subjectOf(input);
    const { dt, x, y, z } = subject;
    setVec(this.#rider, x, y, z);
    setVec(this.#head, x, y + 1.2, z);
    this.#kick.update(input.kick, input.calm, dt);

    const mode = input.orbit ? "side" : input.mode;
    const isSwitch = this.#lastMode !== undefined && (mode !== this.#lastMode || input.orbit !== this.#lastOrbit);
    if (mode !== "tv") this.#tv.leave();
    if (mode !== "ego") this.#ego.leave();
    this.#lastMode = mode;
    this.#lastOrbit = input.orbit;

    const wish = this.#ask(mode, subject, world);
    const isFlying = input.intro < 1 && !input.orbit && mode !== "tv";
    if (isFlying) this.#fly(wish, subject, world);
    else this.#flyIn.end();
    const clearance = this.#clearance;
    clearance.roadY = wish.roadY;
    clearance.riderY = y;
    clearance.inTunnel = wish.inTunnel;
    keepClear(wish.pos, world, clearance, wish.minAboveM);
    const avoids = wish.avoidsScenery || isFlying;
    if (avoids) pullIn(wish.pos, this.#head, world);
    this.#trackWish(wish, subject, isFlying);

    let isCut = wish.cut;
    if (isSwitch && this.#ready && !isCut) {
      if (distance(this.#pose.pos, this.#lastRider) > jumpM) isCut = true;
      else this.#blend.start(this.#pose, this.#rider, this.#lastRider, wish.pos);
    }
    if (isCut) this.#blend.skip();
    this.#move(wish, dt, isSwitch, isCut);
    const pos = this.#position();
    if (subject.inTunnel) holdInTunnel(pos, input.route, input.distM, subject.point);
    keepClear(pos, world, clearance, Math.min(wish.minAboveM, 0.6));
    if (avoids) pullIn(pos, this.#head, world);
    this.#axes[0].value = pos.x;
    this.#axes[1].value = pos.y;
    this.#axes[2].value = pos.z;
    this.#turn(wish, dt, isSwitch, !this.#ready || isCut);
    this.#ready = true;
    return this.#show(wish, subject, world, clearance, isCut);
  }

  #subjectOf(input: CameraInput): Subject {
    const dt = clamp(finiteOr(input.dt, 0), 0, 0.1);
    const speedMs = Math.max(0, input.speedMs);
    const { route, distM, lateralM, accelMs2, curveLeanRad } = input;
    if (accelMs2 !== undefined && Number.isFinite(accelMs2)) this.#accel = clamp(accelMs2, -4, 4);
    else if (dt > 0) this.#accel += (clamp((speedMs - this.#lastMs) / dt, -4, 4) - this.#accel) * eased(dt, 1 / 0.4);
    this.#lastMs = speedMs;
    this.#accelSlow += (this.#accel - this.#accelSlow) * eased(dt, 1 / 0.7);
    this.#geoMs = this.#ready ? this.#geoMs + (speedMs - this.#geoMs) * eased(dt, 1 / 0.8) : speedMs;
    this.#crankRad = (this.#crankRad + (Math.max(0, input.cadenceRpm) / 60) * 2 * Math.PI * dt) % (2 * Math.PI);
    const point = route.pointAt(distM, this.#point);
    const lean = clampLean(
      Number.isFinite(curveLeanRad) ? curveLeanRad! : curveLean(route, distM, speedMs),
      0.4 * input.leanRad,
    );
    if (this.#ready) this.#lean.follow(lean, 0, 8, dt);
    else this.#lean.set(lean);
    const subject = (this.#subject ??= {
      input,
      point,
      dt: 0,
      x: 0,
      y: 0,
      z: 0,
      headX: 0,
      headZ: 0,
      speedMs: 0,
      geoMs: 0,
      accelSlow: 0,
      leanRad: 0,
      crankRad: 0,
      inTunnel: false,
      narrow: false,
    });
    subject.input = input;
    subject.dt = dt;
    subject.x = point.x - point.dirZ * lateralM;
    subject.y = point.alt;
    subject.z = point.z + point.dirX * lateralM;
    const sin = Math.sin(input.headingRad);
    const cos = Math.cos(input.headingRad);
    subject.headX = point.dirX * cos - point.dirZ * sin;
    subject.headZ = point.dirZ * cos + point.dirX * sin;
    subject.speedMs = speedMs;
    subject.geoMs = this.#geoMs;
    subject.accelSlow = this.#accelSlow;
    subject.leanRad = this.#lean.value;
    subject.crankRad = this.#crankRad;
    subject.inTunnel = route.inTunnel(distM);
    subject.narrow = input.aspect < 0.9;
    return subject;
  }

  #ask(mode: CameraMode, subject: Subject, world: CameraWorld): Wish {
    const wish = this.#wish;
    resetWish(wish, subject);
    if (mode === "tv" || mode === "side") this.#yaw.release();
    if (mode === "tv") this.#tv.fill(wish, subject, world);
    else if (mode === "side") this.#side.fill(wish, subject);
    else if (mode === "ego") this.#ego.fill(wish, subject);
    else this.#follow.fill(wish, subject, mode);
    return wish;
  }

  #fly(wish: Wish, subject: Subject, world: CameraWorld): void {
    const share = smoothUnit(clamp(subject.input.intro, 0, 1));
    const {
      point: { dirX, dirZ },
      x,
      y,
      z,
    } = subject;
    const goal = wish.pos;
    this.#flyIn.place(share, subject, this.#head, goal, world, this.#flyPos);
    setVec(wish.pos, this.#flyPos.x, this.#flyPos.y, this.#flyPos.z);
    setVec(this.#flyPos, x + dirX * 4 * share, y + 1.1, z + dirZ * 4 * share);
    mixVec(this.#flyPos, wish.look, share);
    setVec(wish.look, this.#flyPos.x, this.#flyPos.y, this.#flyPos.z);
    wish.snap = false;
    wish.hideSelf &&= share > 0.97;
    wish.roll *= share;
    wish.stiffness = 7;
    wish.lock.on = wish.feed.on = false;
  }

  /** How fast the wished place moves, so that the camera keeps up with it. */
  #trackWish({ pos, feed }: Wish, { dt, speedMs }: Subject, isFlying: boolean): void {
    const velocity = this.#wantVelocity;
    const last = this.#lastWant;
    if (!this.#ready || dt === 0) {
      setVec(velocity, 0, 0, 0);
    } else if (distance(pos, last) < speedMs * dt * 2 + 1.5) {
      const share = eased(dt, 12);
      velocity.x += ((pos.x - last.x) / dt - velocity.x) * share;
      velocity.y += ((pos.y - last.y) / dt - velocity.y) * share;
      velocity.z += ((pos.z - last.z) / dt - velocity.z) * share;
    }
    if (feed.on && !isFlying) {
      velocity.x = feed.x;
      velocity.z = feed.z;
    }
    setVec(last, pos.x, pos.y, pos.z);
  }

  #move({ pos, snap, stiffness }: Wish, dt: number, isSwitch: boolean, isCut: boolean): void {
    const [x, y, z] = this.#axes;
    const velocity = this.#wantVelocity;
    const jumps = isSwitch || !this.#ready || isCut || snap || distance(this.#position(), pos) > jumpM;
    if (jumps) {
      x.set(pos.x, velocity.x);
      y.set(pos.y, velocity.y);
      z.set(pos.z, velocity.z);
      return;
    }
    x.follow(pos.x, velocity.x, stiffness, dt);
    y.follow(pos.y, velocity.y, stiffness, dt);
    z.follow(pos.z, velocity.z, stiffness, dt);
  }

  #position(): Vec {
    const [x, y, z] = this.#axes;
    setVec(this.#pos, x.value, y.value, z.value);
    return this.#pos;
  }

  #turn({ look, lock, lookRate, roll, fov, fovRate }: Wish, dt: number, isSwitch: boolean, atOnce: boolean): void {
    const at = this.#look;
    if (isSwitch || atOnce) setVec(at, look.x, look.y, look.z);
    const share = eased(dt, lookRate);
    const pos = this.#pos;
    at.x = lock.on ? pos.x + lock.x * lock.lengthM : at.x + (look.x - at.x) * share;
    at.z = lock.on ? pos.z + lock.z * lock.lengthM : at.z + (look.z - at.z) * share;
    at.y += (look.y - at.y) * share;
    const target = clamp(roll, -0.16, 0.16);
    this.#roll = atOnce ? target : this.#roll + (target - this.#roll) * eased(dt, 4);
    this.#fov = atOnce ? fov : this.#fov + (fov - this.#fov) * Math.min(1, dt * fovRate);
  }

  #show(wish: Wish, subject: Subject, world: CameraWorld, clearance: Clearance, isCut: boolean): CameraPose {
    const pose = this.#pose;
    const { pos, look } = pose;
    const { input, dt, speedMs } = subject;
    setVec(pos, this.#pos.x, this.#pos.y, this.#pos.z);
    setVec(look, this.#look.x, this.#look.y, this.#look.z);
    if (this.#blend.progress < 1) {
      this.#blend.apply(pose, this.#rider, dt);
      if (subject.inTunnel) holdInTunnel(pos, input.route, input.distM, subject.point);
      keepClear(pos, world, clearance, 0.6);
    }
    const arrived = smoothUnit(this.#blend.progress);
    const { x: bobX, y: bobY, z: bobZ } = wish.bob;
    shift(pos, bobX * arrived, bobY * arrived, bobZ * arrived);
    shift(look, bobX * arrived, bobY * arrived, bobZ * arrived);
    if (wish.shakeM > 0) {
      const hz = 9 + 7 * Math.min(1, speedMs / 10);
      const up = shakeNoise(input.time, 1.3, hz) * wish.shakeM;
      const side = shakeNoise(input.time, 4.1, 0.8 * hz) * wish.shakeM * 0.5;
      shift(pos, side, up, 0);
      shift(look, side, up, 0);
    }
    if (wish.shakeM > 0 || wish.bob.y !== 0) keepClear(pos, world, clearance, 0.6);
    pose.roll = this.#roll;
    pose.fov = this.#fov + (this.#lastMode === "tv" ? 0 : this.#kick.degrees());
    setVec(this.#head, subject.x, subject.y + 1.45, subject.z);
    pose.hideSelf = (wish.hideSelf && this.#blend.progress >= 1) || distance(pos, this.#head) < 0.9;
    pose.cut = isCut;
    setVec(this.#lastRider, subject.x, subject.y, subject.z);
    return pose;
  }
}
