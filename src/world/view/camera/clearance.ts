import { clamp } from "../../../core/numbers";
import type { RoutePath, RoutePoint } from "../../records";
import { distance, type CameraWorld, type Vec } from "./cameraRecords";

const besideTunnelM = 5.6;
const lineReachM = 40;
const abreast: RoutePoint = { x: 0, z: 0, dirX: 0, dirZ: 0, alt: 0, grade: 0 };

/** Where the camera has to fit between ground, road and decks. */
export interface Clearance {
  roadY: number;
  riderY: number;
  inTunnel: boolean;
}

/** Lifts a camera out of the ground, and moves it below a bridge, or above it where there is no room. */
export function keepClear(pos: Vec, world: CameraWorld, { roadY, riderY, inTunnel }: Clearance, minAboveM = 1): void {
  if (inTunnel) {
    pos.y = clamp(pos.y, roadY + 1.05, roadY + 4.6);
    return;
  }
  const ground = world.ground(pos.x, pos.z);
  const floor = Math.max(Number.isFinite(ground) ? ground + minAboveM : -Infinity, roadY + 0.45);
  pos.y = Math.max(pos.y, floor);
  const deck = world.ceiling(pos.x, pos.z, riderY + 2.5);
  if (!Number.isFinite(deck) || pos.y <= deck - 1.2 || pos.y >= deck + 2.5) return;
  const below = deck - 1.2;
  pos.y = below >= Math.max(floor, riderY + 1.3) ? below : deck + 2.5;
}

/** Whether no hill stands between two places. */
export function lineClear({ ground }: CameraWorld, from: Vec, to: Vec, pieces = 10, marginM = 0.25): boolean {
  for (let i = 1; i < pieces; i++) {
    const t = i / pieces;
    const y = from.y + (to.y - from.y) * t;
    if (ground(from.x + (to.x - from.x) * t, from.z + (to.z - from.z) * t) > y - marginM) return false;
  }
  return true;
}

const beyond: Vec = { x: 0, y: 0, z: 0 };

/** Moves a camera in front of what would hide the rider's head. Returns whether something did. */
export function pullIn(pos: Vec, head: Vec, { blocked }: CameraWorld, marginM = 0.6): boolean {
  const reachM = distance(pos, head);
  if (!blocked || reachM <= 0.001) return false;
  const scale = (reachM + marginM) / reachM;
  beyond.x = head.x + (pos.x - head.x) * scale;
  beyond.y = head.y + (pos.y - head.y) * scale;
  beyond.z = head.z + (pos.z - head.z) * scale;
  const hitM = blocked(head, beyond);
  if (!(hitM < reachM + marginM)) return false;
  const share = Math.max(1.2, hitM - marginM) / reachM;
  if (share >= 1) return false;
  pos.x = head.x + (pos.x - head.x) * share;
  pos.y = head.y + (pos.y - head.y) * share;
  pos.z = head.z + (pos.z - head.z) * share;
  return true;
}

/** Keeps a camera between a tunnel's walls. */
export function holdInTunnel(
  pos: Vec,
  route: RoutePath,
  distM: number,
  rider: RoutePoint,
  limitM = besideTunnelM,
): void {
  const alongM = (pos.x - rider.x) * rider.dirX + (pos.z - rider.z) * rider.dirZ;
  holdBeside(pos, route.pointAt(distM + alongM, abreast), limitM);
}

/**
 * Keeps a camera that circles a rider near the start or finish line in front of barriers, flags and spectators. It gets
 * its room back little by little, since a rider who has just finished may still roll out of there.
 */
export function holdAtLine(pos: Vec, route: RoutePath, distM: number, rider: RoutePoint): void {
  const beyondM = Math.min(distM, route.length - distM) - lineReachM;
  holdInTunnel(pos, route, distM, rider, besideTunnelM + 0.25 * Math.max(0, beyondM));
}

/** Moves a place sideways until it is at most `limitM` from the road's middle. */
export function holdBeside(pos: Vec, { x, z, dirX, dirZ }: RoutePoint, limitM: number): void {
  const lateralM = -(pos.x - x) * dirZ + (pos.z - z) * dirX;
  const excessM = lateralM - clamp(lateralM, -limitM, limitM);
  pos.x += dirZ * excessM;
  pos.z -= dirX * excessM;
}
