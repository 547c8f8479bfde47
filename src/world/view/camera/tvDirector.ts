import { clamp } from "../../../core/numbers";
import type { RoutePath, Side } from "../../records";
import { distance, setVec, vec, type CameraWorld, type Subject, type Vec, type Wish } from "./cameraRecords";
import { keepClear, lineClear } from "./clearance";
import { hash01, headingChange, placeAbove } from "./roadView";

interface Shot {
  kind: "moto" | "drone" | "static";
  startS: number;
  lastsS: number;
  /** Whether the rider stood still when the shot began. */
  fromRest: boolean;
  side: Side;
  variant: 0 | 1;
  /** Distance along the route of a camera that stands beside the road. */
  camM: number;
  cam: Vec;
  blockedS: number;
  route: RoutePath;
}

const chest = vec();
const roadBefore = vec();
const verge = { sideM: 5.5, upM: 2.4 };

/** Cuts between a motorbike, a drone and cameras beside the road, as television does. */
export class TvDirector {
  #shot: Shot | undefined;
  /** Number of shots so far. Never set back, so that only the first shot of a ride has to come from the motorbike. */
  #count = 0;

  leave(): void {
    this.#shot = undefined;
  }

  fill(wish: Wish, subject: Subject, world: CameraWorld): void {
    setVec(chest, subject.x, subject.y + 1, subject.z);
    const {
      input: { time, calm },
      leanRad,
    } = subject;
    if (!this.#shot || this.#isOver(this.#shot, subject, world)) {
      this.#shot = this.#nextShot(subject, world);
      wish.cut = true;
    }
    const shot = this.#shot;
    const progress = clamp((time - shot.startS) / shot.lastsS, 0, 1);
    const isFixed = shot.kind === "static";
    wish.avoidsScenery = false;
    wish.lookRate = isFixed ? 6 : 8;
    wish.shakeM = calm || isFixed ? 0 : 0.012;
    wish.roll = isFixed ? 0 : leanRad * (calm ? 0.05 : 0.12);
    if (isFixed) frameStatic(wish, subject, shot);
    else if (shot.kind === "moto") frameMoto(wish, subject, shot, progress);
    else frameDrone(wish, subject, shot, progress);
  }

  #isOver(shot: Shot, { input: { time, route, distM }, dt, inTunnel }: Subject, world: CameraWorld): boolean {
    const passedS = time - shot.startS;
    if (passedS < 0 || passedS > shot.lastsS) return true;
    if (shot.kind !== "moto" && (inTunnel || route.inTunnel(distM + 25))) return true;
    if (shot.kind !== "static") return false;
    let pastM = distM - shot.camM;
    if (route.loop) pastM -= route.length * Math.round(pastM / route.length);
    shot.blockedS = lineClear(world, shot.cam, chest) ? 0 : shot.blockedS + dt;
    return shot.route !== route || pastM > 24 || shot.blockedS > 0.5 || distance(shot.cam, chest) > 190;
  }

  #nextShot(subject: Subject, world: CameraWorld): Shot {
    const {
      input: { time, route, distM, lateralM },
      speedMs,
      inTunnel,
    } = subject;
    const n = this.#count++;
    const last = this.#shot?.kind;
    const shot: Shot = {
      kind: "moto",
      startS: time,
      lastsS: 8,
      fromRest: speedMs < 1,
      side: lateralM > 0 ? -1 : 1,
      variant: 0,
      camM: distM,
      cam: vec(),
      blockedS: 0,
      route,
    };
    if (inTunnel || route.inTunnel(distM + 60)) return shot;
    if (n > 0 && last !== "static") {
      const camM = findStatic(subject, world, last === "drone" || hash01(n) < 0.4, shot.cam);
      if (camM !== undefined) return { ...shot, kind: "static", lastsS: 18, camM };
    }
    if (last !== "moto") return shot;
    return {
      ...shot,
      kind: "drone",
      lastsS: 9,
      variant: hash01(n + 7) < 0.5 ? 0 : 1,
      side: hash01(n + 3) < 0.5 ? 1 : -1,
    };
  }
}

/**
 * Finds a place on the outer side of a bend ahead from which the rider is seen coming. If there is none and `relaxed`
 * is set, one 70 m ahead will do. Fills `cam` and returns its route distance.
 */
function findStatic(subject: Subject, world: CameraWorld, relaxed: boolean, cam: Vec): number | undefined {
  const {
    input: { route, distM },
    y: riderY,
  } = subject;
  const isGood = (atM: number, side: Side) => {
    if ((!route.loop && atM > route.length - 10) || route.inTunnel(atM) || route.inTunnel(atM - 40)) return false;
    placeAbove(route, atM, verge.sideM * side, verge.upM, cam);
    const wantedY = cam.y;
    keepClear(cam, world, { roadY: wantedY - verge.upM, riderY, inTunnel: false });
    return (
      cam.y - wantedY <= 4 &&
      lineClear(world, cam, chest) &&
      lineClear(world, cam, placeAbove(route, atM - 25, 0, 1, roadBefore))
    );
  };
  for (let aheadM = 45; aheadM <= 133; aheadM += 8) {
    const bend = headingChange(route, distM + aheadM - 12, 24);
    if (Math.abs(bend) >= 0.3 && isGood(distM + aheadM, bend > 0 ? -1 : 1)) return distM + aheadM;
  }
  return relaxed && isGood(distM + 70, hash01(distM) < 0.5 ? 1 : -1) ? distM + 70 : undefined;
}

function frameStatic(wish: Wish, { x, y, z, point, narrow, input: { route } }: Subject, { cam, camM }: Shot): void {
  setVec(wish.pos, cam.x, cam.y, cam.z);
  setVec(wish.look, x + point.dirX * 0.6, y + 0.95, z + point.dirZ * 0.6);
  // The rider fills as much of the picture far away as close by.
  const fov = clamp((2 * Math.atan(2.4 / Math.max(1, distance(cam, chest))) * 180) / Math.PI, 9, 50);
  wish.fov = narrow ? fov * 1.35 : fov;
  wish.fovRate = 5;
  wish.roadY = route.altAt(camM);
  wish.inTunnel = false;
  wish.snap = true;
}

function frameMoto(
  wish: Wish,
  { input: { route, distM, lateralM, time }, x, y, z, point, speedMs, narrow, inTunnel }: Subject,
  { side, fromRest }: Shot,
  progress: number,
): void {
  const atM = distM + 7.5 - 3.5 * progress;
  // Companions wait and set off ahead in two rows: only from between them and above their heads is the rider seen.
  const besideM = fromRest ? 0 : 2.6 * side;
  const upM = fromRest ? 2.4 : 1.45;
  placeAbove(
    route,
    atM,
    clamp(lateralM + besideM + 0.25 * Math.sin(0.6 * time), -4.2, 4.2),
    upM + 0.06 * Math.sin(1.7 * time),
    wish.pos,
  );
  setVec(wish.look, x + point.dirX, y + 1, z + point.dirZ);
  wish.fov = (narrow ? 66 : 50) + Math.min(4, 0.2 * speedMs);
  wish.stiffness = 4.5;
  wish.roadY = route.altAt(atM);
  wish.inTunnel = inTunnel || route.inTunnel(atM);
}

function frameDrone(
  wish: Wish,
  { input: { route, distM, lateralM }, x, y, z, point, narrow }: Subject,
  { side, variant }: Shot,
  progress: number,
): void {
  const isAhead = variant === 1;
  const atM = distM + (isAhead ? 24 - 6 * progress : -(20 - 8 * progress));
  const roadY = route.altAt(atM);
  placeAbove(route, atM, clamp(0.5 * lateralM + 2.5 * side, -3, 3), 0, wish.pos);
  wish.pos.y = Math.max(roadY, y) + (isAhead ? 14 : 17 - 6 * progress);
  const lookM = isAhead ? 0 : 6;
  setVec(wish.look, x + point.dirX * lookM, y + 0.8, z + point.dirZ * lookM);
  wish.fov = narrow ? 62 : 46;
  wish.stiffness = 2.5;
  wish.roadY = roadY;
  wish.inTunnel = false;
}
