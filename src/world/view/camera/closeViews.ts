import { clamp } from "../../../core/numbers";
import { lockView, setVec, vec, type Subject, type Wish } from "./cameraRecords";
import { holdAtLine, holdInTunnel } from "./clearance";
import { lookAhead, lookTarget, meanHeading } from "./roadView";
import { eased, type YawSpring } from "./spring";

const ahead = vec();
const eyeM = 1.47;

/** The view through the rider's eyes. */
export class EgoView {
  #heading: number | undefined;

  constructor(private readonly yaw: YawSpring) {}

  leave(): void {
    this.#heading = undefined;
  }

  fill(wish: Wish, subject: Subject): void {
    const { input, dt, point, speedMs, geoMs, leanRad, crankRad, headX, headZ } = subject;
    const { route, distM, lateralM, headingRad, calm, cadenceRpm, powerW } = input;
    const bobM = calm || cadenceRpm <= 5 ? 0 : 0.006 + 0.014 * clamp(powerW / 400, 0, 1);
    const side = 1.4 * bobM * Math.sin(crankRad);
    setVec(wish.bob, -headZ * side, bobM * Math.cos(2 * crankRad), headX * side);
    const leaning = -Math.sin(leanRad) * eyeM;
    setVec(
      wish.pos,
      subject.x + headX * 0.38 - headZ * leaning,
      subject.y + Math.cos(leanRad) * eyeM + Math.sin(Math.atan(point.grade / 100)) * 0.38,
      subject.z + headZ * 0.38 + headX * leaning,
    );

    const reachM = lookAhead(geoMs);
    this.#heading =
      this.#heading === undefined ? headingRad : this.#heading + (headingRad - this.#heading) * eased(dt, 5);
    const yaw = this.yaw.steer(meanHeading(route, distM, 0, 1.5 * reachM), -0.5 * this.#heading, 4, dt);
    const [sin, cos] = [Math.sin(yaw), Math.cos(yaw)];
    setVec(
      wish.look,
      wish.pos.x + sin * reachM,
      lookTarget(route, distM, lateralM, speedMs, 1.05, ahead).y,
      wish.pos.z + cos * reachM,
    );
    lockView(wish, sin, cos, reachM);
    wish.snap = wish.hideSelf = true;
    wish.avoidsScenery = false;
    wish.minAboveM = 0.6;
    wish.roll = leanRad * (calm ? 0.2 : 0.45);
    wish.fov = (subject.narrow ? 80 : 70) + Math.min(6, 0.3 * geoMs);
    wish.lookRate = 14;
    wish.shakeM = calm ? 0 : clamp(input.rough, 0, 1) * Math.min(1, speedMs / 6) * 0.035;
  }
}

/** The view from beside the rider, or from a circle around them while they rest. */
export class SideView {
  #angle = 0;

  fill(wish: Wish, subject: Subject): void {
    const {
      input: { orbit, route, distM },
      dt,
      point,
      speedMs,
      x,
      y,
      z,
    } = subject;
    if (orbit) this.#angle += 0.18 * dt;
    // 0 is ahead of the rider, a quarter turn is to the right.
    const angle = orbit ? this.#angle : Math.PI / 2 - 0.5;
    const radiusM = orbit ? 7.5 : 5.2;
    const [along, across] = [Math.cos(angle) * radiusM, Math.sin(angle) * radiusM];
    setVec(
      wish.pos,
      x + point.dirX * along - point.dirZ * across,
      y + (orbit ? 2.6 : 1.6),
      z + point.dirZ * along + point.dirX * across,
    );
    if (subject.inTunnel) holdInTunnel(wish.pos, route, distM, point);
    else if (orbit) holdAtLine(wish.pos, route, distM, point);
    const aheadM = orbit ? 0 : 2;
    setVec(wish.look, x + point.dirX * aheadM, y + 1, z + point.dirZ * aheadM);
    wish.fov += Math.min(6, 0.3 * speedMs);
  }
}
