import { integrateSpeed, speedForPower } from "../../src/core/ridePhysics";
import { defaultRiderModel } from "../../src/core/riderModel";
import type { SoundFrameState } from "../../src/audio/ride/soundFrame";
import type { RiderSnapshot, WorldLayout } from "../../src/world/records";
import { LightningStorm, stormChance } from "../../src/world/nature/weather/lightning";
import type { TimeOfDay, Weather } from "../../src/world/nature/weather/records";
import { besideRoute } from "../../src/world/routes/besideRoute";
import { cornerLimit } from "../../src/world/routes/corners";

export interface RideWish {
  /** Id of the route in the catalog. */
  route: string;
  km: number;
  time: TimeOfDay;
  weather: Weather;
  seconds?: number;
  powerW?: number;
  /** Others on the road. */
  riders?: number;
  /** What happens on the way: names of `moments`. */
  moments?: readonly string[];
  /** Volume of the ride music, 0 to 1. */
  music?: number;
}

const emptySnapshot = (): RiderSnapshot => ({
  distM: 0,
  lateralM: 1.2,
  speedMs: 0,
  cadenceRpm: 0,
  powerW: 0,
  finished: false,
  visible: true,
});

/** Somebody who rides steadily over a real road, brakes before bends and coasts down steep hills. Nobody draws it. */
export class MadeUpRide {
  readonly state: SoundFrameState;
  readonly #self = emptySnapshot();
  readonly #others: { snap: RiderSnapshot; fasterMs: number }[];
  readonly #powerW: number;
  #clockS = 0;
  /** The storm that a real ride would have here: thunder follows its lightning. */
  readonly #storm: LightningStorm;

  constructor(
    private readonly layout: WorldLayout,
    { km, time, weather, powerW = 190, riders = 0, moments = [] }: RideWish,
  ) {
    const { route } = layout;
    this.#powerW = powerW;
    const { seed } = layout.def;
    this.#storm = new LightningStorm(stormChance(weather, time, seed), seed + 11);
    this.#self.distM = km * 1000;
    const isWaiting = moments[0] === "start";
    this.#self.speedMs = isWaiting ? 0 : speedForPower(defaultRiderModel, powerW, route.gradeAt(km * 1000));
    this.#others = Array.from({ length: riders }, (_, i) => {
      // The first one stays beside us. The others pass, or fall behind, one after the other.
      const fasterMs = i === 0 ? 0 : (i % 2 ? 1 : -1) * (1 + (i % 3));
      const snap = {
        ...emptySnapshot(),
        distM: km * 1000 + 1 - fasterMs * 7 * i,
        lateralM: i % 2 ? 2.4 : 0.4,
        speedMs: this.#self.speedMs,
      };
      return { snap, fasterMs };
    });
    const isWet = weather === "rain";
    this.state = {
      dt: 0,
      phase: isWaiting ? "countdown" : "ride",
      speedMs: 0,
      cadenceRpm: 0,
      powerW: 0,
      ftpW: 250,
      heartRateBpm: 138,
      gradePct: 0,
      brake: 0,
      standing: false,
      x: 0,
      z: 0,
      alt: 0,
      dirX: 0,
      dirZ: 1,
      mainM: 0,
      selfId: "self",
      riders: new Map([["self", this.#self], ...this.#others.map(({ snap }, i) => [`bot${i}`, snap] as const)]),
      wet: isWet ? 0.9 : 0,
      precip: isWet ? "rain" : weather === "snow" ? "snow" : "none",
      time,
      weather,
      fxVolume: 0.7,
    };
    this.step(0);
  }

  step(dt: number): SoundFrameState {
    const {
      state,
      layout: { route },
    } = this;
    this.#storm.update(dt);
    const self = this.#self;
    const gradePct = route.gradeAt(route.wrap(self.distM));
    const limitMs = cornerLimit(route, route.wrap(self.distM), self.speedMs);
    const brake = self.speedMs > limitMs ? Math.min(1, (self.speedMs - limitMs) / 2) : 0;
    const rests = state.phase !== "ride" || brake > 0 || (gradePct < -4 && self.speedMs > 11);
    const powerW = rests ? 0 : this.#powerW;
    self.speedMs =
      state.phase === "countdown" ? 0 : integrateSpeed(defaultRiderModel, self.speedMs, powerW, gradePct, dt, 0, brake);
    self.distM += self.speedMs * dt;
    self.cadenceRpm = rests ? 0 : 86;
    self.powerW = powerW;
    this.#clockS += dt;
    for (const [i, { snap, fasterMs }] of this.#others.entries()) {
      // Each of the others rests now and then, at times of their own. The one who stays beside us drops back a little
      // and catches up again.
      const restedS = (this.#clockS + 4 * i) % (9 + 2.3 * i);
      const restsToo = rests || restedS < 1.6 + 0.5 * (i % 3);
      const driftMs = (i === 0 ? 0.9 * Math.sin(this.#clockS / 3.3) : 0) - (restsToo ? 0.7 * Math.min(2, restedS) : 0);
      snap.speedMs = self.speedMs > 0 ? Math.max(0, self.speedMs + fasterMs + driftMs) : 0;
      snap.distM += snap.speedMs * dt;
      snap.cadenceRpm = restsToo ? 0 : 76 + 7 * (i % 4);
      snap.powerW = restsToo ? 0 : powerW;
    }
    const { x, z, alt, dirX, dirZ } = besideRoute(route, route.wrap(self.distM), self.lateralM);
    return Object.assign(state, {
      dt,
      speedMs: self.speedMs,
      cadenceRpm: self.cadenceRpm,
      powerW,
      gradePct,
      brake,
      x,
      z,
      alt,
      dirX,
      dirZ,
      mainM: self.distM,
    });
  }
}
