import type { RideFrame } from "../../world/records";
import type { RideHudState } from "../hud/hudState";
import type { FinishRecord } from "./finishRecord";
import type { RideEffects, RideSound } from "./ridePorts";
import type { StageParts } from "./stageParts";

/** A ride as the rider sees and hears it: every frame goes to the view, the effects and the sound. */
export class ShownRide {
  readonly effects: RideEffects;
  readonly #sound: RideSound;
  /** The system was asked for less motion. */
  readonly #movesLess: boolean;
  /** Seconds behind the ghost, as last shown. */
  #ghostS: number | null = null;
  /** Filled again in every frame. */
  readonly #frame = { selfId: "self" } as RideFrame;

  constructor(private readonly stage: StageParts) {
    const {
      session,
      world: { layout, view, sound, level },
    } = stage;
    const {
      parts: { hub, page, ports },
      vibrate,
    } = session;
    this.#movesLess = page.prefersReducedMotion();
    this.effects = session.own(
      ports.createEffects({
        layout,
        scene: view.scene,
        camera: view.camera,
        quality: level,
        volume: hub.settings.fxVolume,
        movesLess: this.#movesLess,
        isFair: !session.opts.event?.together,
        vibrate,
        onMoment: (moment) => session.onMoment(stage.segments.enrich(moment)),
        onKick: (strength) => view.camKick(strength),
      }),
    );
    this.#sound = sound;
    const weather = (this.#frame.weather = view.weatherFx());
    this.#frame.wet = weather?.wet ?? 0;
    this.#frame.snow = layout.theme.id === "winter" && weather?.precip !== "snow" ? 0.35 : 0;
  }

  /** Lets the camera keep up after a step that isn't drawn. */
  follow(stepS: number): void {
    this.stage.world.view.follow(this.#fill(stepS));
  }

  draw(stepS: number): void {
    const {
      session,
      traffic,
      world: { view },
    } = this.stage;
    const frame = this.#fill(stepS);
    this.effects.frame(frame);
    this.#sound.frame(frame);
    if (session.isCovered) return;
    traffic.draw();
    view.frame(frame);
  }

  /**
   * Takes over what only the display's record has: jerseys for the name tags, and the gap to the ghost for the effects.
   */
  showHud({ ghost, jerseys }: RideHudState): void {
    this.#ghostS = ghost?.s ?? null;
    this.stage.world.view.setNameMarks(jerseys);
  }

  #fill(stepS: number): RideFrame {
    const frame = this.#frame;
    const { session, own, course, score, field, lap, laps } = this.stage;
    const mainM = course.mainOverLaps();
    const {
      phase,
      wallS,
      rideS,
      camMode,
      finish,
      countdown,
      clock,
      parts: {
        hub: { live, gear, settings },
      },
    } = session;

    frame.time = wallS;
    frame.dt = stepS;
    frame.phase = phase;
    frame.rideT = rideS;
    frame.countdown = phase === "countdown" ? countdown.shown(clock.waitS()) : 0;

    frame.riders = field.snaps;
    frame.motion = own.motion;
    frame.standing = own.motion.standing;
    frame.headingRad = own.steer.headingRad;
    frame.powerW = live.powerW;
    frame.cadenceRpm = live.cadenceRpm;
    frame.gear = gear;
    frame.draft = field.draft.factor;
    frame.brake = own.motion.cornerBrake;

    frame.mainM = phase === "ride" ? mainM : null;
    frame.exitM = course.exitOverLaps();
    frame.lap = lap;
    frame.laps = laps;
    frame.ghostS = this.#ghostS;
    frame.finish = finish && finishFx(finish);

    frame.pickups = score.track.pickups;
    frame.pickupCursor = score.track.cursor;
    frame.ringsM = mainM;
    frame.rings = score.rings;
    frame.charges = score.boost.charges;
    frame.boostActive = score.boost.active(rideS);

    frame.mode = camMode;
    frame.intro = this.#movesLess ? 1 : countdown.intro;
    frame.orbit = phase === "paused" || phase === "finish";
    frame.calm = this.#movesLess || settings.calmCamera;
    frame.names = settings.riderNames;
    frame.volume = settings.fxVolume;
    return frame;
  }
}

function finishFx({ newBest, early, timeS, award }: FinishRecord): RideFrame["finish"] {
  const levelUp = award !== null && award.after.level > award.before.level;
  return { newBest, early, timeS, levelUp, badges: award?.badges.length ?? 0, points: award?.points ?? 0 };
}
