import { type PerspectiveCamera, type Scene, Vector3 } from "three";
import { Disposer } from "../../core/disposer";
import { clamp } from "../../core/numbers";
import type {
  CourseMark,
  FxFrameState,
  RiderSnapshot,
  RoutePath,
  RoutePoint,
  Side,
  WorldLayout,
} from "../../world/records";
import type { QualityLevel } from "../../world/quality/tiers";
import { archLook } from "../../world/effects/arches/archLook";
import { MarkArches } from "../../world/effects/arches/markArches";
import { CelebrationLayer } from "../../world/effects/celebration/celebrationLayer";
import { DraftFlowLines } from "../../world/effects/draftLines/draftFlowLines";
import { momentColours } from "../../world/effects/particles/palettes";
import { RideParticles, type RoadBelow } from "../../world/effects/particles/rideParticles";
import type { SurfaceAt } from "../../world/road/surfaceSampler";
import { archHalfWidthM } from "../../world/routes/markPosts";
import { roadProfileHeight } from "../../world/routes/roadProfile";
import { selfRollsOutMs2 } from "../riders/rollingOut";
import { rideRoadStyle } from "./bikeGround";
import { leaderAhead } from "./leaderAhead";

const snowDust = 0xeef3f8;
const canyonDust = 0xc8875a;
const sandDust = 0xd8c49a;
const earthDust = 0xa89478;

const leastDraft = 0.04;
const closeM = 30;
/** Strength of all confetti at the finish together, where 1 is about half of the particles there are. */
const finishConfetti = 1.3;
const sides = [-1, 1] as const satisfies readonly Side[];

export interface SceneFxParts {
  scene: Scene;
  camera: PerspectiveCamera;
  layout: WorldLayout;
  marks: readonly CourseMark[];
  quality: QualityLevel;
  /** Called when a rocket has left the ground, with the seconds until it bursts. */
  onRocket: (burstInS: number) => void;
}

/**
 * Draws a ride's celebrations into its world. Callers say what to draw; `follow` says in each frame where the rider is.
 */
export class SceneFx {
  readonly #owned = new Disposer();
  readonly #route: RoutePath;
  readonly #roadWet: number;
  readonly #particles: RideParticles;
  readonly #cheer: CelebrationLayer;
  readonly #flow: DraftFlowLines;
  readonly #arches: MarkArches;
  /** Where the rider's wheels stand. */
  readonly #here: RoadBelow = { x: 0, y: 0, z: 0, dirX: 0, dirZ: 1, grade: 0 };
  readonly #point: RoutePoint = { x: 0, z: 0, dirX: 0, dirZ: 1, alt: 0, grade: 0 };
  readonly #place = new Vector3();
  /** Strength of the confetti that is still left for the finish. */
  #confettiLeft = finishConfetti;
  #speedMs = 0;
  #time = 0;
  #self: RiderSnapshot | undefined;
  #ghost: RiderSnapshot | undefined;

  constructor(private readonly parts: SceneFxParts) {
    const { scene, layout, marks, quality, onRocket } = parts;
    const { shoulder, wet } = rideRoadStyle(layout);
    this.#route = layout.route;
    this.#roadWet = wet;
    const isSnow = shoulder === "snow";
    const dustColour = isSnow
      ? snowDust
      : shoulder !== "sand"
        ? earthDust
        : layout.theme.id === "canyon"
          ? canyonDust
          : sandDust;
    this.#particles = this.#owned.own(new RideParticles({ quality, dustColour, isSnow }));
    this.#particles.rockets.onLaunch = onRocket;
    this.#cheer = this.#owned.own(new CelebrationLayer(quality, layout));
    this.#flow = this.#owned.own(new DraftFlowLines());
    this.#arches = this.#owned.own(new MarkArches(layout.route, marks, archLook));
    const things = [this.#particles.group, this.#cheer.group, this.#flow.lines, this.#arches.group];
    scene.add(...things);
    this.#owned.defer(() => scene.remove(...things));
  }

  /** Takes over where the rider is. Called first in each frame, since all other effects start from there. */
  follow({ time, phase, riders, selfId }: FxFrameState): void {
    this.#time = time;
    this.#ghost = riders.get("ghost");
    const self = (this.#self = riders.get(selfId));
    if (!self) return;
    this.#speedMs = phase === "ride" || phase === "finish" ? self.speedMs : 0;
    this.#stand(self, self.distM, this.#here);
  }

  frame(state: FxFrameState, { surface, tunnel }: Readonly<SurfaceAt>): void {
    const { dt, time, phase, wet, snow } = state;
    const here = this.#here;
    const { x, y, z, dirX, dirZ } = here;
    const particles = this.#particles;
    if (this.#self) {
      const isRolling = phase === "ride" || phase === "finish";
      if (isRolling)
        particles.trails(dt, here, this.#speedMs, surface === "gravel", tunnel ? 0 : Math.max(wet, this.#roadWet));
      this.#streamAir(state, this.#self);
      this.#cheer.update(dt, time, x, y, z, dirX, dirZ, this.#speedMs);
      this.#showArches(state, this.#self);
      particles.snow.amount += ((tunnel ? 0 : snow) - particles.snow.amount) * Math.min(1, dt);
    }
    particles.update(dt, time, this.parts.camera, here, this.#speedMs);
  }

  /** Lets a ring of light run outwards over the road, from the rider. */
  pulse(colour: number, strength: number): void {
    const { x, y, z } = this.#here;
    this.#cheer.pulse(x, y, z, colour, strength, this.#time);
  }

  pulseAt(distM: number, colour: number, strength: number): void {
    const { x, z, alt } = this.#route.pointAt(distM, this.#point);
    this.#cheer.pulse(x, alt, z, colour, strength, this.#time);
  }

  /** Draws a trail of light behind the rider's wheels. */
  trail(colour: number, lastsS: number, strength: number): void {
    this.#cheer.trail(colour, lastsS, strength, this.#time);
  }

  /** Lights up the road ahead. */
  lightUp(road: RoutePath, fromM: number, colour: number): void {
    const points = Array.from({ length: 15 }, (_, i) => {
      const { x, z, alt } = road.pointAt(fromM + 4 + 5 * i, this.#point);
      return { x, y: alt, z };
    });
    this.#cheer.path(points, colour, this.#time);
  }

  /** Throws sparks at a place. The further away, the larger they are: otherwise nobody would see them. */
  sparksAt(x: number, y: number, z: number, colour: number, count: number, speedMs: number): void {
    const awayM = Math.hypot(x - this.#here.x, z - this.#here.z);
    this.#particles.sparks(x, y, z, colour, count, speedMs, 0, 0, 0, clamp(awayM / closeM, 1, 3));
  }

  /** Throws sparks around the rider, which move on at the rider's speed. */
  sparks(colour: number, count: number, speedMs: number, upM = 1): void {
    this.#sparksBy(this.#here, colour, count, speedMs, upM, 0.9);
  }

  /** Throws sparks around the ghost that the rider has just passed, but never further behind than 1.5 m. */
  ghostSparks(colour: number, count: number, speedMs: number): void {
    const ghost = this.#ghost;
    const self = this.#self;
    if (!ghost || !self) return;
    const nearM = self.distM - 1.5;
    const isFarBehind = (ghost.path === undefined) === (self.path === undefined) && ghost.distM < nearM;
    // For a ghost further behind, the sparks fly in the rider's own line: in the ghost's, somebody else may be riding.
    const place = isFarBehind
      ? this.#stand(self, nearM, { ...this.#here })
      : this.#stand(ghost, ghost.distM, { ...this.#here });
    this.#sparksBy(place, colour, count, speedMs, 1, 0.6);
  }

  /** Throws sparks from the lamps on both posts of an arch. */
  archSparks(distM: number, colour: number, count: number): void {
    for (const side of sides) {
      const { x, y, z } = this.#arches.topOf(this.#route, distM, side, this.#place);
      this.#particles.sparks(x, y, z, colour, count, 5, 0, 0, 0, 2);
    }
  }

  archConfetti(distM: number, strength: number): void {
    const { x, y, z } = this.#arches.centerOf(this.#route, distM, this.#place);
    const { dirX, dirZ, alt } = this.#route.pointAt(distM, this.#point);
    this.#particles.light(x, alt, z);
    this.#particles.confettiBurst(x, y, z, dirX, dirZ, 0.55 * this.#speedMs, 1.6 * archHalfWidthM, strength);
  }

  /**
   * Drops half of the finish's confetti from the arch over the line. The rest is left for `finale`: with more in all,
   * new particles would take the place of those that are still falling.
   */
  lineConfetti(strength: number): void {
    this.#confettiLeft = finishConfetti / 2;
    this.archConfetti(this.#route.length, this.#confettiLeft * strength);
  }

  /** Fires everything there is for a rider at the finish: confetti, cannons and rockets. */
  finale(isBest: boolean, isLevelUp: boolean, strength: number): void {
    const { x, y, z, dirX, dirZ, grade } = this.#here;
    const particles = this.#particles;
    // Riders roll out after the line, and the camera looks back at them. So the confetti comes down where they will be
    // in a second, and where they will come to rest.
    const restM = this.#speedMs ** 2 / (2 * selfRollsOutMs2);
    particles.light(x + restM * dirX, y + (restM * grade) / 100, z + restM * dirZ);
    for (const [aheadM, upM] of [
      [0.45 * restM, 4.5],
      [restM, 7],
    ] as const) {
      particles.confettiBurst(
        x + aheadM * dirX,
        y + (aheadM * grade) / 100 + upM,
        z + aheadM * dirZ,
        dirX,
        dirZ,
        2,
        9,
        (this.#confettiLeft / 2) * strength,
      );
    }
    const cannonM = 4 + 0.35 * restM;
    for (const side of sides) {
      const besideM = side * (archHalfWidthM + 1);
      particles.cannon(
        x + cannonM * dirX - dirZ * besideM,
        y + (cannonM * grade) / 100 + 0.8,
        z + cannonM * dirZ + dirX * besideM,
        side * dirZ,
        -side * dirX,
        90 * strength,
      );
    }
    this.#launchRockets(isBest, isLevelUp, strength);
    if (!isBest && !isLevelUp) return;
    particles.halo(x, y, z, momentColours.gold, 120 * strength, dirX, dirZ, this.#speedMs);
    this.pulse(momentColours.gold, strength);
  }

  dispose(): void {
    this.#owned.dispose();
  }

  #launchRockets(isBest: boolean, isLevelUp: boolean, strength: number): void {
    const { rockets } = this.#particles;
    const everyS = isBest ? 0.35 : 0.5;
    const count = Math.max(2, Math.round((isBest ? 11 : 7) * strength));
    for (let i = 0; i < count; i++) rockets.add(this.#time + 0.4 + i * everyS + 0.3 * Math.random());
    const golden = isLevelUp ? Math.max(2, Math.round(5 * strength)) : 0;
    for (let i = 0; i < golden; i++) rockets.add(this.#time + 0.6 + count * everyS + 0.35 * i, momentColours.gold);
  }

  #sparksBy(
    { x, y, z, dirX, dirZ }: RoadBelow,
    colour: number,
    count: number,
    speedMs: number,
    upM: number,
    radiusM: number,
  ): void {
    this.#particles.sparks(x, y + upM, z, colour, count, speedMs, radiusM, dirX * this.#speedMs, dirZ * this.#speedMs);
  }

  #streamAir({ dt, time, draft, riders }: FxFrameState, self: RiderSnapshot): void {
    const { length, loop } = this.#route;
    const leader = draft > leastDraft ? leaderAhead(self, riders, length, loop) : null;
    const { dirX, dirZ } = this.#here;
    const eye = this.parts.camera.position;
    if (!leader) return this.#flow.update(dt, time, 0, null, dirX, dirZ, 0, eye);
    const { x, z, alt } = this.#route.pointAt(self.distM + leader.gapM, this.#point);
    const { lateralM } = leader.rider;
    this.#place.set(
      x - this.#point.dirZ * lateralM,
      alt + roadProfileHeight(lateralM) + 0.1,
      z + this.#point.dirX * lateralM,
    );
    this.#flow.update(dt, time, 1.6 * draft, this.#place, dirX, dirZ, leader.gapM, eye);
  }

  #showArches({ mainM }: FxFrameState, { path, distM }: RiderSnapshot): void {
    const { length, loop } = this.#route;
    const atM = mainM ?? (path ? null : distM);
    this.#arches.update(atM === null ? null : this.#route.wrap(atM), length, loop, this.#here.x, this.#here.z);
  }

  #stand({ path, lateralM }: RiderSnapshot, distM: number, out: RoadBelow): RoadBelow {
    const { x, z, dirX, dirZ, alt, grade } = (path ?? this.#route).pointAt(distM, this.#point);
    out.x = x - dirZ * lateralM;
    out.y = alt + roadProfileHeight(lateralM);
    out.z = z + dirX * lateralM;
    out.dirX = dirX;
    out.dirZ = dirZ;
    out.grade = grade;
    return out;
  }
}
