import { logDevice } from "./deviceLog";
import { Disposer } from "./disposer";
import { Emitter, type Unsubscribe } from "./emitter";
import { defaultDrivetrain, gearRatios, type Drivetrain } from "./gearing";
import { clamp, finiteOr } from "./numbers";
import { setPlayField6IsShift } from "./playField";
import {
  buttonActions,
  type ButtonEvent,
  type CadenceDriver,
  type ControllerAction,
  type ControllerDriver,
  type ControllerSnapshot,
  type DeviceDriver,
  type DeviceState,
  type HeartRateDriver,
  type LiveValues,
  type RideTarget,
  type SafeReason,
  type StepProbe,
  type TrainerCommand,
  type TrainerDriver,
  type TrainerSample,
} from "./records";
import { riderModel } from "./riderModel";
import { normaliseSettings, type AppSettings } from "./settings";
import { Takers } from "./takers";
import { ChangeNotice } from "./trainer/changeNotice";
import { CommandPacer } from "./trainer/commandPacer";
import { commandForTarget, targetGrade } from "./trainer/commands";
import { ControllerRack } from "./trainer/controllerRack";
import { DeviceSlot } from "./trainer/deviceSlot";
import { hubPage, type HubPage } from "./trainer/hubPage";
import { LiveTracker } from "./trainer/liveTracker";
import { legsAtWatts } from "./trainer/ramps";

/**
 * The one place through which the program talks to the rider's devices: it gathers what they report and tells the
 * trainer how hard to be.
 */
export class TrainerHub {
  /** Comes before the button's action. */
  readonly onButton = new Emitter<ButtonEvent>();
  /** Emits the actions that no taker wanted, after any change of gear. */
  readonly onAction = new Emitter<ControllerAction>();
  readonly onSample = new Emitter<TrainerSample>();
  readonly #takers = new Takers<ControllerAction>();
  readonly #page: HubPage;
  readonly #notice: ChangeNotice;
  readonly #tracker = new LiveTracker();
  readonly #pacer: CommandPacer;
  readonly #trainer = new DeviceSlot<TrainerDriver>();
  readonly #heartRate = new DeviceSlot<HeartRateDriver>();
  readonly #cadenceSensor = new DeviceSlot<CadenceDriver>();
  readonly #controllers = new ControllerRack();
  #running: Disposer | null = null;
  #settings: AppSettings = normaliseSettings();
  #drivetrain: Drivetrain = defaultDrivetrain;
  #target: RideTarget = { kind: "free" };
  #gear = 9;
  #safeReason: SafeReason = "";
  #probe: StepProbe | null = null;
  readonly #brake = { wish: 0, atMs: -Infinity };
  #lastTickMs = 0;

  constructor(page: Partial<HubPage> = {}) {
    this.#page = { ...hubPage, ...page };
    this.#notice = new ChangeNotice(this.#page.onNextFrame);
    this.#pacer = new CommandPacer(this.live, this.#page.steadyMs);
    this.#controllers.onButton.on((event) => {
      this.#press(event);
    });
    this.#controllers.onState.on(() => {
      this.checkSafety();
    });
    this.#controllers.onNews.on(() => {
      this.changed();
    });
  }

  get trainer(): TrainerDriver | null {
    return this.#trainer.device;
  }
  get heartRate(): HeartRateDriver | null {
    return this.#heartRate.device;
  }
  get cadenceSensor(): CadenceDriver | null {
    return this.#cadenceSensor.device;
  }
  get controllers(): readonly ControllerDriver[] {
    return this.#controllers.list;
  }
  /** The latest buttons of each connected controller, once it has reported any. */
  get snapshots(): ReadonlyMap<ControllerDriver, ControllerSnapshot> {
    return this.#controllers.snapshots;
  }
  get live(): Readonly<LiveValues> {
    return this.#tracker.values;
  }
  get settings(): Readonly<AppSettings> {
    return this.#settings;
  }
  get drivetrain(): Drivetrain {
    return this.#drivetrain;
  }
  get target(): RideTarget {
    return this.#target;
  }
  /** Counts from 0. */
  get gear(): number {
    return this.#gear;
  }
  /**
   * Whether the resistance is held low because the rider isn't in control: the page is hidden, or the trainer or a
   * controller has lost its connection. Training plans pause meanwhile.
   */
  get safeLow(): boolean {
    return this.#safeReason !== "";
  }
  get safeReason(): SafeReason {
    return this.#safeReason;
  }
  get probe(): StepProbe | null {
    return this.#probe;
  }
  /** At most once in a frame. */
  get onChange(): Emitter {
    return this.#notice.onChange;
  }
  get snapshotVersion(): number {
    return this.#notice.version;
  }

  changed(): void {
    this.#notice.changed();
  }

  start(): void {
    if (this.#running) return;
    const running = (this.#running = new Disposer());
    this.#lastTickMs = this.#page.steadyMs();
    const timer = setInterval(() => {
      this.tick();
    }, 250);
    running.defer(() => {
      clearInterval(timer);
    });
    running.defer(
      this.#page.onVisibility(() => {
        this.checkSafety();
      }),
    );
    this.checkSafety();
  }

  stop(): void {
    this.#running?.dispose();
    this.#running = null;
  }

  /** Adopts and stores the settings. They must be complete and within their bounds: nothing is checked here. */
  applySettings(settings: AppSettings): void {
    this.#settings = settings;
    this.#page.saveSettings(settings);
    this.#drivetrain = { ...defaultDrivetrain, chainring: settings.chainring, cog: settings.cog, gears: gearRatios() };
    this.#pacer.setLimits(settings.limits);
    setPlayField6IsShift(settings.playField6IsShift);
    this.changed();
  }

  /** Replaces the trainer and disconnects the one before. The other devices' setters do the same. */
  setTrainer(driver: TrainerDriver | null): void {
    this.#trainer.replace(driver, (trainer, subscriptions, isAttached) => {
      subscriptions.defer(
        trainer.onSample.on((sample) => {
          if (isAttached()) this.#takeSample(sample);
        }),
      );
      subscriptions.defer(
        trainer.onState.on((state) => {
          this.checkSafety();
          if (state === "connected" && isAttached()) this.#pacer.restart(this.desiredCommand());
        }),
      );
    });
    this.#tracker.forgetTrainer();
    this.#pacer.forget();
    this.checkSafety();
    this.#pacer.restart(this.desiredCommand());
  }

  setHeartRate(driver: HeartRateDriver | null): void {
    this.#heartRate.replace(driver, (strap, subscriptions, isAttached) => {
      subscriptions.defer(
        strap.onState.on(() => {
          this.changed();
        }),
      );
      subscriptions.defer(
        strap.onBpm.on((bpm) => {
          if (!isAttached()) return;
          this.#tracker.takePulse(bpm, this.#page.wallMs());
          this.changed();
        }),
      );
    });
    if (!driver) this.#tracker.takePulse(null, this.#page.wallMs());
    this.changed();
  }

  setCadenceSensor(driver: CadenceDriver | null): void {
    this.#cadenceSensor.replace(driver, (sensor, subscriptions, isAttached) => {
      subscriptions.defer(
        sensor.onState.on(() => {
          this.changed();
        }),
      );
      subscriptions.defer(
        sensor.onRpm.on((rpm) => {
          if (!isAttached()) return;
          this.#tracker.takeCadence(rpm, this.#page.wallMs());
          this.changed();
        }),
      );
    });
    this.changed();
  }

  addController(controller: ControllerDriver): void {
    this.#controllers.add(controller);
    this.changed();
  }

  async removeController(controller: ControllerDriver): Promise<void> {
    await this.#controllers.remove(controller);
    this.checkSafety();
  }

  connState(device: DeviceDriver | null): DeviceState {
    return device?.state ?? "idle";
  }

  async vibrateAll(durationMs = 250): Promise<void> {
    await Promise.all(this.controllers.map((controller) => controller.vibrate(durationMs)));
  }

  /**
   * Registers a taker for presses of the controllers' buttons. The newest taker is asked first, and keeps a press from
   * the others by returning true. Gear buttons that nobody takes shift gears. React runs the effects of children first,
   * so of two components that appear together, the parent is the newer taker.
   */
  takeActions(taker: (action: ControllerAction) => boolean): Unsubscribe {
    return this.#takers.add(taker);
  }

  handleAction(action: ControllerAction): void {
    if (this.#takers.offer(action)) return;
    if (action === "gearUp") this.shift(1);
    if (action === "gearDown") this.shift(-1);
    this.onAction.emit(action);
  }

  /** Shifts by this many gears. The controllers vibrate when there is no further one. */
  shift(steps: number): void {
    const before = this.#gear;
    this.setGear(before + steps);
    if (this.#gear === before) void this.vibrateAll(400);
  }

  setGear(gear: number): void {
    const next = clamp(Math.round(finiteOr(gear, this.#gear)), 0, this.#drivetrain.gears.length - 1);
    if (next === this.#gear) return;
    this.#gear = next;
    this.changed();
  }

  setTarget(target: RideTarget): void {
    if (target.kind === "erg" && this.#target.kind !== "erg") this.#pacer.beginErg();
    this.#target = target;
    this.changed();
  }

  /**
   * Sets the speed from which the virtual rider goes on. Called again and again, it keeps a rider who waits for the
   * start from gathering speed, whatever the legs do.
   */
  setSpeed(speedMs: number): void {
    this.#tracker.setSpeed(speedMs);
  }

  /** Brakes the virtual rider for half a second, by 0 to 1. */
  setBrake(wish: number): void {
    this.#brake.wish = clamp(finiteOr(wish, 0), 0, 1);
    this.#brake.atMs = this.#page.steadyMs();
  }

  /** Asks for these watts and measures how long the trainer takes. */
  startStepProbe(watts: number): void {
    this.#probe = { startedAt: this.#page.steadyMs(), fromW: this.live.powerW, toW: watts, reachedMs: null };
    this.#pacer.jumpTo(watts);
    this.setTarget({ kind: "erg", watts });
  }

  /** What the trainer should do now, before any ramp. */
  desiredCommand(): TrainerCommand {
    return commandForTarget(this.#target, this.#settings, this.#drivetrain, this.#gear, this.live, this.safeLow);
  }

  /**
   * Holds the resistance low while the rider isn't in control: the page is hidden, or the trainer or a controller is
   * reconnecting.
   */
  checkSafety(): void {
    const wasLow = this.safeLow;
    this.#safeReason = this.#findDanger();
    if (this.safeLow && !wasLow) {
      logDevice("info", "Sicherheit", `Widerstand niedrig (${this.#safeReason})`);
      if (this.trainer?.state === "connected") this.#pacer.release(this.trainer);
    }
    this.changed();
  }

  #findDanger(): SafeReason {
    if (this.#page.isHidden()) return "hidden";
    if (this.trainer?.state === "reconnecting") return "trainer";
    return this.#controllers.isReconnecting ? "controller" : "";
  }

  /** Runs every 250 ms. A late one, as on a hidden page, moves the rider by a second at most. */
  tick(): void {
    const nowMs = this.#page.steadyMs();
    const stepS = Math.min(1, (nowMs - this.#lastTickMs) / 1000);
    this.#lastTickMs = nowMs;
    const target = this.#target;
    const windMs = target.kind === "ride" ? (target.windMs ?? 0) : 0;
    const brakeWish = nowMs - this.#brake.atMs < 500 ? this.#brake.wish : 0;
    this.#tracker.move(riderModel(this.#settings), targetGrade(target), stepS, windMs, brakeWish, this.#page.wallMs());
    const { live, trainer } = this;
    const { launch } = this.#pacer;
    // A trainer that never reports anything can't tell when the legs turn, so they count as turning.
    const isMute = trainer?.state === "connected" && live.lastSampleAt === 0;
    if (target.kind === "erg") launch.follow(stepS, isMute ? "ride" : legsAtWatts(live));
    else launch.update(stepS, live.cadenceRpm, live.trainerSpeedKmh);
    if (trainer?.state === "connected" && trainer.kind !== "sensor") {
      void this.#pacer.pace(trainer, this.desiredCommand(), stepS, () => trainer === this.trainer);
    }
    this.changed();
  }

  #press(event: ButtonEvent): void {
    this.onButton.emit(event);
    const action = event.down ? buttonActions[event.button] : undefined;
    if (action) this.handleAction(action);
    this.changed();
  }

  #takeSample(sample: TrainerSample): void {
    this.#tracker.takeSample(sample, this.#drivetrain, this.heartRate !== null, this.#page.wallMs());
    const probe = this.#probe;
    if (
      probe?.reachedMs === null &&
      Math.abs(this.live.powerW - probe.toW) <= 0.1 * Math.abs(probe.toW - probe.fromW)
    ) {
      probe.reachedMs = Math.round(this.#page.steadyMs() - probe.startedAt);
    }
    this.onSample.emit(sample);
    this.changed();
  }
}

export const trainerHub = new TrainerHub();
