import { Color, Vector3, type Object3D, type PerspectiveCamera, type Texture } from "three";
import type { BikeType } from "../../../core/settings";
import { type Steps, whole } from "../../../core/steps";
import type {
  AvatarPose,
  MotionState,
  RiderFigure,
  RiderSnapshot,
  RiderSnapshots,
  RouteIndex,
  RoutePath,
  RoutePoint,
} from "../../records";
import type { FigureOptions, Figures } from "../../riders/figure/figures";
import { watchRider } from "../../riders/figure/seeThrough";
import { stillPose } from "../../riders/avatar/stillPose";
import type { RiderLook } from "../../riders/looks";
import { apronShape, joinedHeight } from "../../road/section/profiles";
import { roadProfileHeight } from "../../routes/roadProfile";
import { forgetNearRiders, tellNearRider } from "../../shaders/nearRiders";
import { clampLean, curveLean } from "../camera/roadView";
import { move } from "../move";
import { emptyFigures } from "../providers";
import { BikeRanks } from "./bikeRanks";

export type ViewRiderKind = "self" | "ghost" | "bot" | "oncoming" | "remote";

interface ViewRider {
  id: string;
  figure: RiderFigure;
  kind: ViewRiderKind;
  jersey: Color;
  tick: number;
  /** Seconds since the figure got its last full pose. */
  missedS: number;
  /** Distance to the camera, shorter through a lens that brings things closer. Infinite while hidden. */
  awayM: number;
  /** Whether the bike is one of the few that are drawn finely. */
  isFine: boolean;
  isInTunnel: boolean;
  /** Whether the rider came too near to the circling camera. They stay hidden until it follows again. */
  standsAside: boolean;
}

const tooCloseM = 3.2;
/**
 * Distance from a circling camera below which other riders are hidden: they would stand in the picture's foreground,
 * cut off by its edge.
 */
const tooCloseInOrbitM = 5;
const tooFarM = 450;
/**
 * Distance from the main road's middle up to which its asphalt covers that of a side road, and how far below it the
 * side road lies there at most.
 */
const [coversM, deepestM] = [apronShape.at(-1)![0], 0.3];
const plainView = Math.tan(Math.PI / 6);
const point: RoutePoint = { x: 0, z: 0, dirX: 0, dirZ: 0, alt: 0, grade: 0 };
const place = new Vector3();

/** Where a rider sits in the world, and how. */
export function riderPose(snap: RiderSnapshot, main: RoutePath, pose: AvatarPose): AvatarPose {
  const path = snap.path ?? main;
  const { distM, lateralM, reverse = false } = snap;
  const { x, z, dirX, dirZ, alt, grade } = path.pointAt(distM, point);
  const slope = Math.atan(grade / 100);
  pose.x = x - dirZ * lateralM;
  pose.y = alt + roadProfileHeight(lateralM);
  pose.z = z + dirX * lateralM;
  pose.yaw = Math.atan2(dirX, dirZ) + (reverse ? Math.PI : 0);
  pose.pitch = reverse ? -slope : slope;
  const { curveLeanRad = NaN } = snap;
  pose.lean = clampLean(
    Number.isNaN(curveLeanRad) ? curveLean(path, distM, snap.speedMs, reverse) : curveLeanRad,
    snap.leanRad ?? 0,
  );
  pose.barRad = snap.barRad ?? 0;
  pose.cadenceRpm = snap.cadenceRpm;
  pose.speedMs = snap.speedMs;
  pose.powerW = snap.powerW;
  pose.crankRad = snap.crankRad ?? NaN;
  pose.wheelRad = snap.wheelRad ?? NaN;
  pose.standing = snap.standing;
  pose.drops = snap.drops ?? 0;
  pose.tuck = snap.tuck ?? 0;
  pose.headRad = snap.headRad ?? 0;
  return pose;
}

/**
 * Lifts a rider onto the main road's asphalt. Where a side road leaves it, the side road lies a little deeper, below
 * asphalt on which riders still roll.
 */
function stayOnTop(pose: AvatarPose, main: RouteIndex): void {
  const hit = main.nearest(pose.x, pose.z, coversM);
  if (!hit) return;
  const y = main.route.altAt((hit.i + hit.t) * main.route.ds) + joinedHeight(hit.d);
  if (y > pose.y && y < pose.y + deepestM) pose.y = y;
}

/** The cyclists of a world. The nearer one is, the more often it is posed anew. */
export class ViewRiders {
  readonly #riders = new Map<string, ViewRider>();
  readonly #bikes = new BikeRanks();
  readonly #pose = stillPose();

  /**
   * `placeBlob` lays the soft shadow below a rider, again whenever they ride into a tunnel or out of it. `road` finds
   * the main road under those on a side road.
   */
  constructor(
    private readonly scene: Object3D,
    private readonly made: Figures,
    private readonly blob: Texture,
    private readonly placeBlob: (figure: RiderFigure, isInTunnel: boolean) => void,
    private readonly road: RouteIndex,
  ) {}

  /** Lays all soft shadows anew, after the light or the quality has changed. */
  placeBlobs(): void {
    for (const { figure, isInTunnel } of this.#riders.values()) this.placeBlob(figure, isInTunnel);
  }

  add(...rider: Parameters<ViewRiders["join"]>): RiderFigure {
    return whole(this.join(...rider));
  }

  /** Adds a rider in steps, since one's own figure takes a while. Nobody is seen before the last step. */
  *join(
    id: string,
    kind: ViewRiderKind,
    look: RiderLook,
    label?: string,
    key?: string,
    bikeType?: BikeType,
  ): Steps<RiderFigure> {
    this.remove(id);
    const figure = yield* this.#create(look, {
      blob: this.blob,
      isGhost: kind === "ghost",
      ...(label !== undefined && { label }),
      ...(key !== undefined && { key }),
      ...(bikeType && { bikeType }),
    });
    this.scene.add(figure.root);
    const rider: ViewRider = {
      id,
      figure,
      kind,
      jersey: new Color(look.jersey),
      tick: 0,
      missedS: 0,
      awayM: Infinity,
      isFine: false,
      isInTunnel: false,
      standsAside: false,
    };
    this.#riders.set(id, rider);
    this.#bikes.add(rider);
    this.placeBlob(figure, false);
    return figure;
  }

  remove(id: string): void {
    const rider = this.#riders.get(id);
    if (!rider) return;
    this.#riders.delete(id);
    this.#bikes.remove(rider);
    this.scene.remove(rider.figure.root);
    rider.figure.dispose();
  }

  /** Lights a figure with its surroundings. Only one's own figure is seen from near enough for that. */
  light(id: string, environment: Texture | null, daylight: number): void {
    this.#riders.get(id)?.figure.setEnvironment?.(environment, daylight);
  }

  update(
    snaps: RiderSnapshots,
    selfId: string,
    main: RoutePath,
    motion: Readonly<MotionState>,
    camera: PerspectiveCamera,
    hideSelf: boolean,
    stepS: number,
    isOrbiting = false,
  ): void {
    move(this.made, stepS);
    forgetNearRiders();
    const zoom = Math.tan((camera.fov * Math.PI) / 360) / plainView;
    for (const rider of this.#riders.values()) {
      const {
        id,
        figure: { root },
      } = rider;
      const snap = snaps.get(id);
      rider.awayM = Infinity;
      root.visible = snap?.visible ?? false;
      if (!snap?.visible) continue;
      const pose = riderPose(snap, main, this.#pose);
      if (snap.path) stayOnTop(pose, this.road);
      const isSelf = id === selfId;
      if (isSelf) {
        pose.crankRad = motion.crankRad;
        pose.wheelRad = motion.wheelRad;
        pose.standing = motion.standing;
        pose.drops = motion.drops;
        pose.tuck = motion.tuck;
      }
      place.x = pose.x;
      place.y = pose.y + 1;
      place.z = pose.z;
      const awayM = isSelf ? 0 : camera.position.distanceTo(place);
      if (isSelf) watchRider(hideSelf ? null : place, pose.yaw, camera.position);
      // While the camera circles, nobody who was hidden comes back into the picture.
      rider.standsAside = isOrbiting && !isSelf && (rider.standsAside || awayM < tooCloseInOrbitM);
      root.visible = isSelf ? !hideSelf : !rider.standsAside && awayM >= tooCloseM && awayM <= tooFarM;
      if (!root.visible) continue;
      rider.awayM = zoom * awayM;
      if (rider.kind !== "ghost") tellNearRider(pose, awayM, rider.jersey, isSelf);
      this.#bikes.choose(rider);
      const isInTunnel = (snap.path ?? main).inTunnel(snap.distM);
      if (isInTunnel !== rider.isInTunnel) {
        rider.isInTunnel = isInTunnel;
        this.placeBlob(rider.figure, isInTunnel);
      }
      const every = awayM < 40 ? 1 : awayM < 120 ? 2 : 4;
      if (++rider.tick % every === 0) {
        this.#update(rider, pose, rider.missedS > 0 ? rider.missedS + stepS : stepS);
        rider.missedS = 0;
      } else {
        // Only moves the figure on: from here, nobody sees its pedals turn.
        rider.missedS += stepS;
        root.position.x = pose.x;
        root.position.y = pose.y;
        root.position.z = pose.z;
        root.rotation.y = pose.yaw;
      }
    }
  }

  /**
   * Chooses the bikes that are drawn finely, `mostFine` at most, and whether these cast shadows. Call it after each
   * frame's update.
   */
  rankBikes(mostFine: number, hasShadows: boolean): void {
    this.#bikes.rank(mostFine, hasShadows);
  }

  /** Tells developers how the building of bikes goes on. */
  get bikeLine(): string | undefined {
    return this.made.bikeStats && this.#bikes.line(this.made.bikeStats);
  }

  dispose(): void {
    watchRider(null);
    forgetNearRiders();
    for (const id of this.#riders.keys()) this.remove(id);
  }

  /** Makes a rider's figure. Whoever can't be drawn rides along unseen. */
  *#create(look: RiderLook, options: FigureOptions): Steps<RiderFigure> {
    try {
      return yield* this.made.create(look, options);
    } catch (error) {
      console.error("A rider stays unseen.", error);
      return yield* emptyFigures().create(look, options);
    }
  }

  #update({ id, figure }: ViewRider, pose: AvatarPose, stepS: number): void {
    try {
      figure.update(pose, stepS);
    } catch (error) {
      console.error("A rider can't be seen any more.", error);
      figure.root.visible = false;
      this.remove(id);
    }
  }
}
