import { clamp } from "../../../core/numbers";
import type { RoutePoint } from "../../records";
import { lockView, setFeed, setVec, vec, type Subject, type Wish } from "./cameraRecords";
import { holdBeside } from "./clearance";
import { lookAhead, lookTarget, meanHeading } from "./roadView";
import { Spring, wrapAngle, type YawSpring } from "./spring";

export interface CameraPreset {
  back: number;
  backPerMs: number;
  backMax: number;
  height: number;
  lookUp: number;
  /** Stiffness of the position. */
  k: number;
  /** Share of the rider's lean by which the camera tilts. */
  roll: number;
  fov: number;
  fovPerMs: number;
  fovMax: number;
  yawK: number;
}

export const cameraPresets: Readonly<Record<"chase" | "close" | "high", CameraPreset>> = {
  chase: {
    back: 4.6,
    backPerMs: 0.045,
    backMax: 1,
    height: 1.9,
    lookUp: 1.2,
    k: 6,
    roll: 0.3,
    fov: 60,
    fovPerMs: 0.42,
    fovMax: 9,
    yawK: 4,
  },
  close: {
    back: 2.8,
    backPerMs: 0.03,
    backMax: 0.5,
    height: 1.5,
    lookUp: 1.3,
    k: 8,
    roll: 0.35,
    fov: 60,
    fovPerMs: 0.4,
    fovMax: 8,
    yawK: 4.5,
  },
  high: {
    back: 15,
    backPerMs: 0.08,
    backMax: 2.5,
    height: 8.5,
    lookUp: 0.5,
    k: 4,
    roll: 0.1,
    fov: 56,
    fovPerMs: 0.2,
    fovMax: 5,
    yawK: 4,
  },
};

const behind: RoutePoint = { x: 0, z: 0, dirX: 0, dirZ: 0, alt: 0, grade: 0 };
const ahead = vec();
const tunnelSideM = 4.3;

/** The view from behind the rider: a little further when they speed up, and turned towards where the road goes. */
export class FollowView {
  readonly #lag = new Spring();

  constructor(private readonly yaw: YawSpring) {}

  fill(wish: Wish, subject: Subject, mode: keyof typeof cameraPresets): void {
    const preset = cameraPresets[mode];
    const { input, dt, point, speedMs, geoMs, accelSlow, leanRad } = subject;
    const { route, distM, lateralM, headingRad, calm } = input;
    this.#lag.follow(clamp(0.8 * accelSlow, -0.5, 1.6) * (calm ? 0.4 : 1), 0, 2.5, dt);
    const backM = preset.back + Math.min(preset.backMax, geoMs * preset.backPerMs) + this.#lag.value;
    route.pointAt(distM - backM, behind);

    const reachM = lookAhead(geoMs);
    const roadYaw = Math.atan2(point.dirX, point.dirZ);
    const base = roadYaw + clamp(wrapAngle(meanHeading(route, distM, 0, 2 * reachM) - roadYaw), -0.5, 0.5);
    const steered = (headingRad * (calm ? 0.15 : 0.3)) / (1 + (speedMs / 3) ** 2);
    const yaw = this.yaw.steer(base, -steered, preset.yawK, dt);
    const sin = Math.sin(yaw);
    const cos = Math.cos(yaw);

    setVec(
      wish.pos,
      subject.x - sin * backM,
      behind.alt + preset.height + Math.min(0.35, 0.02 * geoMs),
      subject.z - cos * backM,
    );
    wish.roadY = behind.alt;
    wish.inTunnel = subject.inTunnel || route.inTunnel(distM - backM);
    if (wish.inTunnel) holdBeside(wish.pos, behind, tunnelSideM);
    const turned = backM * this.yaw.velocity;
    setFeed(wish, speedMs * subject.headX - turned * cos, speedMs * subject.headZ + turned * sin);

    const lookM = mode === "high" ? 0.55 * reachM : reachM;
    const { y } = lookTarget(route, distM, lateralM, speedMs, preset.lookUp, ahead);
    setVec(
      wish.look,
      subject.x + sin * lookM,
      mode === "high" ? y + (subject.y + 0.5 - y) * 0.45 : y,
      subject.z + cos * lookM,
    );
    lockView(wish, sin, cos, backM + lookM);
    wish.roll = leanRad * preset.roll * (calm ? 0.4 : 1);
    wish.fov +=
      Math.min(preset.fovMax, geoMs * preset.fovPerMs) +
      (calm ? 0 : clamp(1.5 * accelSlow, -1.5, 3.5)) +
      preset.fov -
      60;
    wish.stiffness = preset.k;
    wish.shakeM = calm ? 0 : clamp(input.rough, 0, 1) * Math.min(1, speedMs / 8) * (mode === "close" ? 0.03 : 0.02);
  }
}
