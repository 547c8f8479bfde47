import type { ControllerAction } from "../../core/records";
import { translate, translateFormat } from "../../i18n/translate";
import type { CameraMode } from "../../world/records";
import { TapPicker } from "../steering/steerInputs";
import { ErgToggle } from "./ergToggle";
import type { RideContext } from "./rideContext";
import type { RideStage } from "./rideStage";
import { loadViewMode, nextViewMode, saveViewMode, viewModeLabels } from "./viewMode";

interface Ride extends Pick<RideContext, "phase" | "opts" | "parts" | "wallS" | "rideS" | "toast" | "vibrate"> {
  readonly stage: RideStage | undefined;
  /** Renews the display, so that the rider sees at once what a press has changed. */
  readonly refreshHud: () => void;
}

/** What the rider's presses mean in each phase of a ride, on keys, controllers or the screen. */
export class RiderActions {
  readonly erg = new ErgToggle();
  camMode: CameraMode = loadViewMode();
  readonly #taps = new TapPicker();

  constructor(private readonly ride: Ride) {}

  /**
   * Handles buttons that have a meaning only in a world; pausing is the same in every ride. Returns whether this was
   * one.
   */
  take(action: ControllerAction): boolean {
    const { phase } = this.ride;
    if (action === "view" && ["countdown", "ride", "finish"].includes(phase)) this.cycleView();
    else if (action === "special" && phase === "ride") this.#boost();
    else return false;
    return true;
  }

  cycleView(): void {
    this.camMode = nextViewMode(this.camMode);
    saveViewMode(this.camMode);
    this.ride.toast(translate(viewModeLabels[this.camMode]));
    this.ride.refreshHud();
  }

  shiftGear(by: 1 | -1): void {
    if (this.#isOnRoad) this.ride.parts.hub.shift(by);
  }

  steerKey(id: string, dir: -1 | 1, down: boolean): void {
    const {
      stage,
      phase,
      parts: { page },
    } = this.ride;
    if (!stage) return;
    const pick = this.#taps.press(id, dir, down, page.steadyMs() / 1000, stage.forkHint() !== null);
    if (pick) this.forkPick(pick);
    stage.own.steer.press(id, dir, down, phase === "ride");
  }

  /** Chooses a way at a fork, by a press or by a card of the display. Returns whether there was a fork to choose at. */
  forkPick(dir: -1 | 0 | 1, isCard = false): boolean {
    const { stage, phase, refreshHud } = this.ride;
    if (phase !== "ride" || !stage?.course.pick(dir, stage.own.lateralM, isCard)) return false;
    refreshHud();
    return true;
  }

  greet(kind: 0 | 1): void {
    const { stage, phase, wallS, toast } = this.ride;
    if (phase === "ride") stage?.talk.greet(wallS, kind);
    else if (phase === "countdown") toast(translate("Grüßen geht ab dem Start"));
  }

  /** Says one of the phrases that everybody's program knows. */
  say(phrase: number): void {
    if (this.#isOnRoad) this.ride.stage?.talk.say(this.ride.wallS, phrase);
  }

  /** Whether fixed watts are allowed. Not in events, which are ridden on the road as it is. */
  get ergAllowed(): boolean {
    return !this.ride.opts.event;
  }

  toggleErg(): void {
    const {
      phase,
      toast,
      parts: {
        hub: {
          live,
          settings: { ftpW, limits },
        },
      },
    } = this.ride;
    if (!this.ergAllowed || phase === "loading" || phase === "finish") return;
    const isOn = this.erg.toggle(live.powerW, ftpW, limits);
    toast(isOn ? translateFormat("Feste Leistung: {w} W", { w: this.erg.watts }) : translate("Steigung wieder an"));
    this.#sendErg();
  }

  stepErg(byW: number): void {
    if (!this.erg.on) return;
    this.erg.step(byW, this.ride.parts.hub.settings.limits);
    this.#sendErg();
  }

  #sendErg(): void {
    if (this.#isOnRoad) this.ride.stage?.feel.tellTrainer(true);
    this.ride.refreshHud();
  }

  #boost(): void {
    const { stage, rideS, toast, vibrate } = this.ride;
    if (!stage?.score.collects) return;
    if (stage.score.boost.trigger(rideS)) {
      vibrate(200);
      toast(translate("Windschatten!"), "boost");
      stage.feel.tellTrainer(true);
    } else if (!stage.score.boost.active(rideS)) {
      toast(translate("Kein Windschatten geladen"));
    }
  }

  get #isOnRoad(): boolean {
    return this.ride.phase === "ride" || this.ride.phase === "countdown";
  }
}
