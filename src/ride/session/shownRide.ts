import type { RideFrame, WeatherFx } from "../../world/records";
import type { RideHudState } from "../hud/hudState";
import type { FinishRecord } from "./finishRecord";
import type { RideEffects, RideSound } from "./ridePorts";
import type { StageParts } from "./stageParts";

/** A ride as the rider sees and hears it: every frame goes to the view, the effects and the sound. */
export class ShownRide {
  readonly effects: RideEffects;
  readonly #sound: RideSound;
  readonly #weather: WeatherFx | null;
  /** Lying on the ground, 0 to 1. */
  readonly #snow: number;
  /** The system was asked for less motion. */
  readonly #movesLess: boolean;
  /** Behind the ghost, as last shown. */
  #ghostS: number | null = null;

  constructor(private readonly stage: StageParts) {
    const { session, world: { layout, view, level } } = stage;
    const { parts: { hub, page, ports }, vibrate } = session;
    this.#movesLess = page.prefersReducedMotion();
    this.effects = session.own(ports.createEffects({
      layout, scene: view.scene, camera: view.camera, quality: level, volume: hub.settings.fxVolume, movesLess: this.#movesLess, vibrate,
      onMoment: (moment) => session.onMoment(stage.segments.enrich(moment)),
      onKick: (strength) => view.camKick(strength),
    }));
    this.#sound = session.own(ports.createSound(layout));
    this.#weather = view.weatherFx();
    this.#snow = layout.theme.id === "winter" && this.#weather?.precip !== "snow" ? 0.35 : 0;
  }

  /** After a step that nobody will see: the camera keeps up. */
  follow(stepS: number): void {
    this.stage.world.view.follow(this.#frame(stepS));
  }

  draw(stepS: number): void {
    const { traffic, world: { view } } = this.stage;
    const frame = this.#frame(stepS);
    this.effects.frame(frame);
    this.#sound.frame(frame);
    traffic.draw();
    view.frame(frame);
  }

  /** Name tags carry the jerseys, and the effects notice who leads. */
  showHud({ ghost, jerseys }: RideHudState): void {
    this.#ghostS = ghost?.s ?? null;
    this.stage.world.view.setNameMarks(jerseys);
  }

  #frame(stepS: number): RideFrame {
    const { session, own, course, score, field, lap, laps } = this.stage;
    const mainM = course.mainOverLaps();
    const { phase, wallS, rideS, camMode, finish, countdown, clock, parts: { hub: { live, gear, settings } } } = session;
    return {
      time: wallS,
      dt: stepS,
      phase,
      rideT: rideS,
      countdown: phase === "countdown" ? countdown.shown(clock.waitS()) : 0,

      selfId: "self",
      riders: field.snaps,
      motion: own.motion,
      standing: own.motion.standing,
      headingRad: own.steer.headingRad,
      powerW: live.powerW,
      cadenceRpm: live.cadenceRpm,
      gear,
      draft: field.draft.factor,
      brake: own.motion.cornerBrake,

      mainM: phase === "ride" ? mainM : null,
      exitM: course.exitOverLaps(),
      lap,
      laps,
      ghostS: this.#ghostS,
      finish: finish && finishFx(finish),

      pickups: score.track.pickups,
      pickupCursor: score.track.cursor,
      ringsM: mainM,
      rings: score.rings,
      charges: score.boost.charges,
      boostActive: score.boost.active(rideS),

      mode: camMode,
      intro: this.#movesLess ? 1 : countdown.intro,
      orbit: phase === "paused" || phase === "finish",
      calm: this.#movesLess || settings.calmCamera,
      names: settings.riderNames,

      weather: this.#weather,
      wet: this.#weather?.wet ?? 0,
      snow: this.#snow,
      volume: settings.fxVolume,
    };
  }
}

function finishFx({ newBest, early, timeS, award }: FinishRecord): RideFrame["finish"] {
  const levelUp = award !== null && award.after.level > award.before.level;
  return { newBest, early, timeS, levelUp, badges: award?.badges.length ?? 0, points: award?.points ?? 0 };
}
