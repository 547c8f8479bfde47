import type { Emitter } from "./emitter";

/** What a screen wants the trainer to feel like. */
export type RideTarget =
  | { kind: "free" }
  /** Holds the watts. The grade only changes the speed of the virtual rider. */
  | { kind: "erg"; watts: number; gradePct?: number }
  | { kind: "grade"; pct: number }
  /** 0 to 100 */
  | { kind: "resistance"; level: number }
  /** A road with virtual gears. A head wind is positive. */
  | { kind: "ride"; gradePct: number; windMs?: number };

export type TrainerCommand =
  | { kind: "sim"; gradePct: number; cwKgM: number; crr: number; windMs?: number }
  | { kind: "erg"; watts: number }
  | { kind: "resistance"; level: number };

/** Values from one message of the trainer; what it didn't contain is missing. `t` is the wall clock in ms. */
export interface TrainerSample {
  t: number;
  powerW?: number;
  cadenceRpm?: number;
  /** Speed of the trainer's own wheel. */
  speedKmh?: number;
  resistanceLevel?: number;
  heartRateBpm?: number;
}

/**
 * The trainer's answer to a command. `ackMs` is how long it took, 0 when nothing was sent. `text` is German and meant
 * for the rider.
 */
export interface SendResult {
  ok: boolean;
  ackMs: number;
  text: string;
}

export type DeviceState = "idle" | "connecting" | "connected" | "reconnecting" | "error";

export interface DeviceDriver {
  readonly name: string;
  readonly state: DeviceState;
  readonly onState: Emitter<DeviceState>;
  /** Rejects when the device can't be set up, with a German text or the platform's own. */
  connect(): Promise<void>;
  /** Ends the connection, and any attempt to connect again. */
  disconnect(): Promise<void>;
}

export interface TrainerDriver extends DeviceDriver {
  /** A `sensor` only measures. */
  readonly kind: "ftms" | "sensor" | "sim";
  /** German labels and their texts: maker, model, functions. */
  readonly info: Readonly<Record<string, string>>;
  readonly onSample: Emitter<TrainerSample>;
  /** Never rejects. */
  send(command: TrainerCommand): Promise<SendResult>;
}

export interface HeartRateDriver extends DeviceDriver {
  readonly onBpm: Emitter<number>;
}

export interface CadenceDriver extends DeviceDriver {
  readonly onRpm: Emitter<number>;
}

export type ControllerButton =
  | "up"
  | "down"
  | "left"
  | "right"
  | "shiftUpL"
  | "shiftDownL"
  | "powerUpL"
  | "onL"
  | "paddleL"
  | "a"
  | "b"
  | "y"
  | "z"
  | "shiftUpR"
  | "shiftDownR"
  | "powerUpR"
  | "onR"
  | "paddleR";

export type ControllerAction =
  | "gearUp"
  | "gearDown"
  | "up"
  | "down"
  | "left"
  | "right"
  | "confirm"
  | "back"
  | "special"
  | "view"
  | "menu";

export type ControllerSide = "left" | "right" | "unknown";
export const controllerModels = ["play", "play2", "ride", "click", "click2", "unknown"] as const;
export type ControllerModel = (typeof controllerModels)[number];

/** What a controller says of itself before anybody connects. */
export interface ControllerAdvert {
  model: ControllerModel;
  side: ControllerSide;
}

/** Which buttons of a controller are held. Every change makes a new snapshot, so it may be kept. */
export interface ControllerSnapshot {
  readonly side: ControllerSide;
  readonly pressed: ReadonlySet<ControllerButton>;
  /** How far the paddles are pulled, from −1 (left) to 1. */
  readonly analogLR: number;
  readonly analogUD: number;
}

export interface ButtonEvent {
  button: ControllerButton;
  /** False when the button is let go. */
  down: boolean;
  side: ControllerSide;
}

export const leftButtons: readonly ControllerButton[] = [
  "up",
  "left",
  "right",
  "down",
  "shiftUpL",
  "shiftDownL",
  "powerUpL",
  "onL",
  "paddleL",
];
export const rightButtons: readonly ControllerButton[] = [
  "y",
  "z",
  "a",
  "b",
  "shiftUpR",
  "shiftDownR",
  "powerUpR",
  "onR",
  "paddleR",
];

/** What a press does. The paddles only steer. */
export const buttonActions: Readonly<Partial<Record<ControllerButton, ControllerAction>>> = {
  up: "up",
  down: "down",
  left: "left",
  right: "right",
  a: "confirm",
  b: "back",
  y: "special",
  z: "view",
  // One button shifts up and three shift down, on purpose.
  shiftUpR: "gearUp",
  shiftUpL: "gearDown",
  shiftDownR: "gearDown",
  shiftDownL: "gearDown",
  powerUpL: "special",
  powerUpR: "special",
  onL: "menu",
  onR: "menu",
};

/** −1 steers left, 1 right. */
export const steerButtons: Readonly<Partial<Record<ControllerButton, -1 | 1>>> = {
  left: -1,
  paddleL: -1,
  right: 1,
  paddleR: 1,
};

/**
 * Keys of the keyboard that stand for a simulated controller's buttons. They are named by position, whatever the
 * keyboard's layout.
 */
export const simKeyMap: Readonly<Partial<Record<string, ControllerButton>>> = {
  ArrowUp: "up",
  ArrowDown: "down",
  ArrowLeft: "left",
  ArrowRight: "right",
  KeyQ: "shiftUpL",
  KeyA: "shiftDownL",
  KeyW: "powerUpL",
  KeyS: "onL",
  KeyE: "paddleL",
  KeyI: "y",
  KeyJ: "z",
  KeyL: "a",
  KeyK: "b",
  KeyP: "shiftUpR",
  KeyM: "shiftDownR",
  KeyO: "powerUpR",
  KeyH: "onR",
  KeyU: "paddleR",
};

export interface ControllerDriver extends DeviceDriver {
  readonly kind: "zwiftplay" | "sim";
  /** May change while connected; `onState` tells of it. */
  readonly side: ControllerSide;
  /** Percent, null while unknown. */
  readonly battery: number | null;
  /**
   * When the connection ends, the driver has to report held buttons as released: a held arrow would otherwise go on
   * steering.
   */
  readonly onButton: Emitter<ButtonEvent>;
  readonly onSnapshot: Emitter<ControllerSnapshot>;
  readonly onBattery: Emitter<number>;
  /** 250 ms unless told otherwise. */
  vibrate(durationMs?: number): Promise<void>;
}

export type CadenceSource = "sensor" | "trainer" | "estimate";

/** What the rider does right now. It changes in place: compare its numbers, never the record. */
export interface LiveValues {
  /** 0 once the trainer has been silent for 3 s. */
  powerW: number;
  cadenceRpm: number;
  cadenceSource: CadenceSource | null;
  /** Speed of the trainer's own wheel. */
  trainerSpeedKmh: number;
  /** Null once nothing was heard for 5 s. */
  heartRateBpm: number | null;
  resistanceLevel: number | null;
  /** Wall clock of the last trainer sample, 0 before the first. */
  lastSampleAt: number;
  /** Speed on the virtual road, in m/s. */
  speedMs: number;
  /** Distance on the virtual road since the program started; never reset. */
  distanceM: number;
  lastCommand: string;
  lastResult: SendResult | null;
  avgAckMs: number | null;
}

/** How fast the trainer follows a step of power. `startedAt` is on the monotonic clock. */
export interface StepProbe {
  startedAt: number;
  fromW: number;
  toW: number;
  /** Milliseconds until the power had done 90 % of the step; null before that. */
  reachedMs: number | null;
}

/**
 * Why the resistance is held low; empty when it isn't. With "trainer", the trainer itself has lost its connection, and
 * starts gently once it is back.
 */
export type SafeReason = "hidden" | "trainer" | "controller" | "";
