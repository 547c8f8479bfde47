import { finiteOr } from "../../core/numbers";
import type { Steps } from "../../core/steps";
import type { TrainerHub } from "../../core/trainerHub";
import type { RideSoundInput, RoutePoint, WorldLayout } from "../../world/records";
import { AmbiencePlayer } from "../ambience/ambiencePlayer";
import { CitySoundscape } from "../city/citySoundscape";
import { getSoundMixer, type SoundMixer } from "../mixer/soundMixer";
import { CompanionSounds } from "./companionSounds";
import { CuePlayer } from "./cues/cuePlayer";
import { RideMusic } from "./music/rideMusic";
import { knownTime, knownWeather, type SoundFrameState } from "./soundFrame";
import { openSoundKit, type SoundKit, type SoundPart } from "./soundKit";

interface DirectorDeps {
  hub: Pick<TrainerHub, "live" | "settings">;
  /** Quality tier of the graphics: a weak machine gets fewer sounds, too. */
  tier: string;
  mix?: SoundMixer | null;
}

/**
 * Drives all sounds of a ride except those that `BikeSoundSynth` plays: the rider's own bike, beeps, cheers, fanfares
 * and fireworks. Does nothing on a machine without sound.
 */
export class RideSoundDirector {
  readonly #world: WorldLayout;
  readonly #hub: DirectorDeps["hub"];
  #kit: SoundKit | null = null;
  #parts: SoundPart[] = [];
  /** Reused in each frame to look up the rider's place. */
  readonly #point = { x: 0, z: 0, alt: 0, grade: 0, dirX: 0, dirZ: 1 } as RoutePoint;
  readonly #state: SoundFrameState = {
    dt: 0,
    phase: "loading",
    speedMs: 0,
    cadenceRpm: 0,
    powerW: 0,
    ftpW: 200,
    heartRateBpm: null,
    gradePct: 0,
    brake: 0,
    standing: false,
    x: 0,
    z: 0,
    alt: 0,
    dirX: 0,
    dirZ: 1,
    mainM: null,
    selfId: "",
    riders: new Map(),
    wet: 0,
    precip: "none",
    time: null,
    weather: null,
    fxVolume: 0,
  };

  private constructor(world: WorldLayout, hub: DirectorDeps["hub"]) {
    this.#world = world;
    this.#hub = hub;
  }

  /** Makes the director in steps: first the mixer, unless an earlier ride has made it, then each part. */
  static *steps(world: WorldLayout, { hub, tier, mix: given }: DirectorDeps): Steps<RideSoundDirector> {
    const director = new RideSoundDirector(world, hub);
    const mix = given === undefined ? getSoundMixer() : given;
    if (!mix) return director;
    yield;
    const kit = (director.#kit = openSoundKit(mix, tier));
    mix.acquire();
    const parts = [
      () => new AmbiencePlayer(world, kit),
      () => new CompanionSounds(kit),
      () => new CuePlayer(kit),
      () => new RideMusic(kit),
      () => new CitySoundscape(world, kit),
    ];
    for (const make of parts) {
      director.#parts.push(make());
      yield;
    }
    return director;
  }

  frame({ dt, phase, selfId, riders, mainM, standing, brake, weather }: RideSoundInput): void {
    if (!this.#kit) return;
    const state = this.#state;
    const { live, settings } = this.#hub;
    const self = riders.get(selfId);
    // If the rider's place can't be found, the last one counts.
    if (self && Number.isFinite(self.distM + self.lateralM)) {
      const path = self.path ?? this.#world.route;
      const { x, z, dirX, dirZ, alt, grade } = path.pointAt(path.wrap(self.distM), this.#point);
      state.x = x - dirZ * self.lateralM;
      state.z = z + dirX * self.lateralM;
      state.dirX = dirX;
      state.dirZ = dirZ;
      state.alt = alt;
      state.gradePct = grade;
    }
    state.dt = dt;
    state.phase = phase;
    state.speedMs = finiteOr(self?.speedMs, 0);
    state.cadenceRpm = live.cadenceRpm;
    state.powerW = live.powerW;
    state.heartRateBpm = live.heartRateBpm;
    state.ftpW = settings.ftpW;
    state.fxVolume = settings.fxVolume;
    state.brake = brake;
    state.standing = standing;
    state.mainM = mainM !== null && Number.isFinite(mainM) ? mainM : null;
    state.selfId = selfId;
    state.riders = riders;
    state.wet = weather?.wet ?? 0;
    state.precip = weather?.precip ?? "none";
    state.time = knownTime(weather?.time);
    state.weather = knownWeather(weather?.kind);
    this.frameState(state);
  }

  frameState(state: SoundFrameState): void {
    if (!this.#kit) return;
    const { mix, settings } = this.#kit;
    const { ambient, rideMusic } = settings();
    mix.setVolumes({ fx: state.fxVolume, ambient, music: rideMusic });
    mix.setPaused(state.phase === "paused" || state.phase === "loading");
    mix.tick();
    for (const part of this.#parts) part.frame(state);
  }

  dispose(): void {
    const kit = this.#kit;
    this.#kit = null;
    for (const part of this.#parts) part.dispose();
    this.#parts = [];
    kit?.mix.release();
  }
}
