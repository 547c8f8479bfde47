import { rideEvents } from "../../core/rideEvents";
import type { BikeType } from "../../core/settings";
import { translate } from "../../i18n/translate";
import type { QualityLevel } from "../../world/quality/tiers";
import type { RiderSnapshot, WorldLayout } from "../../world/records";
import { Footway } from "../../world/road/footway";
import { bikePace, bikeZone, pickBikeType } from "../../world/riders/bikeCatalog";
import { JoggerCrowd } from "../../world/riders/crowd/joggerCrowd";
import { pedestrianScene } from "../../world/riders/crowd/scenes";
import { oncomingLooks, type RiderLook } from "../../world/riders/looks";
import { cornerLimiter } from "../../world/routes/corners";
import type { RideWorldView } from "../session/ridePorts";
import { JoggerTraffic } from "./joggerTraffic";
import { OncomingTraffic } from "./oncomingTraffic";

interface TrafficParts {
  layout: WorldLayout;
  /** Where joggers are drawn. Without a scene they run unseen. */
  view: Pick<RideWorldView, "scene" | "camera">;
  level: QualityLevel;
  vibrate: (ms: number) => void;
  toast: (text: string) => void;
}

/** An oncoming cyclist, in the form in which riders join the field of a ride. */
interface OncomingGuest {
  rider: { id: string; kind: "oncoming"; name: ""; snapshot: RiderSnapshot };
  look: RiderLook;
  bikeType: BikeType;
}

/** Lateral position that stands for a rider on a side road: nobody on the main road reacts to it. */
const offRoadM = 1e9;
/** Distance up to which joggers stand exactly on the ground. Further away, nobody sees the difference. */
const nearM = 150;
/** Least time between two warnings, so that a whole group that is passed closely causes only one. */
const warnEveryS = 3;

/** Everybody whom a rider meets on the main road: cyclists who come the other way, and joggers. */
export class RideTraffic {
  readonly guests: readonly OncomingGuest[];
  readonly #oncoming: OncomingTraffic;
  readonly #joggers: JoggerTraffic;
  readonly #crowd: JoggerCrowd | undefined;
  #selfM = 0;
  #isAway = false;
  /** Seconds since the last warning. */
  #calmS = Infinity;
  /** Seconds since the joggers were last drawn. */
  #unseenS = 0;

  constructor(private readonly parts: TrafficParts) {
    const {
      layout,
      layout: { def, route },
      view: { scene },
      level,
    } = parts;
    const bikes = Array.from({ length: 8 }, (_, i) => pickBikeType(`${def.seed}:oncoming${i}`, bikeZone(def)));
    this.#oncoming = new OncomingTraffic({
      seed: def.seed * 13 + 5,
      gradeAt: (distanceM) => route.gradeAt(distanceM),
      cornerLimitAt: cornerLimiter(route, 5, true),
      pace: bikes.map((type) => bikePace[type]),
    });
    this.guests = this.#oncoming.slots.map(({ id, look, snap }, i) => ({
      rider: { id, kind: "oncoming", name: "", snapshot: snap },
      look: oncomingLooks[look],
      bikeType: bikes[i],
    }));

    const footway = new Footway(layout);
    const isCity = def.city !== undefined;
    // In a city, joggers run between the kerb and the street lamps.
    this.#joggers = new JoggerTraffic({
      seed: def.seed * 17 + 3,
      density: isCity ? 1.5 : 1,
      pavementM: isCity ? 0.55 : 0,
      roomAt: (distanceM, side) => footway.roomAt(distanceM, side),
    });
    const heightAt = (distanceM: number, lateralM: number) =>
      Math.abs(distanceM - this.#selfM) < nearM ? footway.heightAt(distanceM, lateralM) : 0;
    this.#crowd = scene
      ? new JoggerCrowd(scene, route, level, this.#joggers.slots.length, {
          heightAt,
          scene: pedestrianScene(layout.theme.id, isCity),
        })
      : undefined;
    // Puts the first ones on the road before the rider looks.
    this.update(0, 0, 0);
  }

  get joggers(): readonly RiderSnapshot[] {
    return this.#joggers.snaps;
  }
  /** Resolves when joggers can be seen. */
  get ready(): Promise<void> {
    return this.#crowd?.ready ?? Promise.resolve();
  }

  /**
   * Moves everybody on by one frame. `mainM` is the rider's distance along the main road over all laps, null on a side
   * road.
   */
  update(stepS: number, mainM: number | null, lateralM: number): void {
    const {
      route: { length, loop },
    } = this.parts.layout;
    const oncoming = this.#oncoming;
    if (mainM !== null) this.#selfM = mainM;
    if (mainM !== null && this.#isAway) oncoming.meetAgain(mainM);
    this.#isAway = mainM === null;
    const besideM = mainM === null ? offRoadM : lateralM;
    const snaps = oncoming.update(stepS, this.#selfM, besideM, length, loop);
    this.#joggers.update(stepS, this.#selfM, besideM, length, loop, snaps);
    this.#calmS += stepS;
    this.#unseenS += stepS;
    if (oncoming.events.length > 0) this.#warn(oncoming.events.length);
  }

  /** Moves everybody on by one frame after the finish line, while the rider rolls on by `rolledM`. */
  rollOut(stepS: number, rolledM: number, lateralM: number): void {
    this.update(stepS, this.#isAway ? null : this.#selfM + rolledM, lateralM);
  }

  draw(): void {
    const { camera } = this.parts.view;
    if (camera) this.#crowd?.update(this.#unseenS, this.#joggers.slots, camera.position);
    this.#unseenS = 0;
  }

  dispose(): void {
    this.#crowd?.dispose();
  }

  #warn(misses: number): void {
    for (let i = 0; i < misses; i++) rideEvents.emit({ kind: "dodge", strength: 1 });
    if (this.#calmS < warnEveryS) return;
    this.#calmS = 0;
    this.parts.vibrate(300);
    this.parts.toast(translate("Vorsicht, Gegenverkehr!"));
  }
}
