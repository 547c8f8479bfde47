import { Emitter, type Unsubscribe } from "../../src/core/emitter";
import type {
  ButtonEvent,
  CadenceDriver,
  ControllerDriver,
  ControllerSnapshot,
  DeviceDriver,
  DeviceState,
  HeartRateDriver,
  SendResult,
  TrainerCommand,
  TrainerDriver,
  TrainerSample,
} from "../../src/core/records";

/** An emitter that counts its listeners. */
class CountingEmitter<T = void> extends Emitter<T> {
  listeners = 0;

  override on(handler: (value: T) => void): Unsubscribe {
    const stop = super.on(handler);
    this.listeners++;
    return () => {
      stop();
      this.listeners--;
    };
  }
}

/** Devices for tests of what stands above the drivers: a test says what they report. */
class FakeDevice implements DeviceDriver {
  readonly name = "Fake";
  readonly onState = new CountingEmitter<DeviceState>();
  state: DeviceState = "connected";

  get listeners(): number {
    return Object.values(this).reduce(
      (sum: number, field) => (field instanceof CountingEmitter ? sum + field.listeners : sum),
      0,
    );
  }

  async connect(): Promise<void> {
    this.become("connected");
  }
  async disconnect(): Promise<void> {
    this.become("idle");
  }

  become(state: DeviceState): void {
    this.state = state;
    this.onState.emit(state);
  }
}

export class FakeTrainer extends FakeDevice implements TrainerDriver {
  readonly info = {};
  readonly onSample = new CountingEmitter<TrainerSample>();
  readonly sent: TrainerCommand[] = [];
  answer: SendResult = { ok: true, ackMs: 40, text: "ok" };

  constructor(readonly kind: TrainerDriver["kind"] = "ftms") {
    super();
  }

  report(sample: Partial<TrainerSample>): void {
    this.onSample.emit({ t: Date.now(), ...sample });
  }

  async send(command: TrainerCommand): Promise<SendResult> {
    this.sent.push(command);
    const { answer } = this;
    await new Promise((resolve) => {
      setTimeout(resolve, answer.ackMs);
    });
    return answer;
  }
}

export class FakeStrap extends FakeDevice implements HeartRateDriver {
  readonly onBpm = new CountingEmitter<number>();
}

export class FakeCadenceSensor extends FakeDevice implements CadenceDriver {
  readonly onRpm = new CountingEmitter<number>();
}

export class FakeController extends FakeDevice implements ControllerDriver {
  readonly kind = "zwiftplay";
  readonly side = "right";
  readonly battery = null;
  readonly onButton = new CountingEmitter<ButtonEvent>();
  readonly onSnapshot = new CountingEmitter<ControllerSnapshot>();
  readonly onBattery = new CountingEmitter<number>();
  readonly vibrations: number[] = [];

  async vibrate(durationMs = 250): Promise<void> {
    this.vibrations.push(durationMs);
  }

  press(button: ButtonEvent["button"], down = true): void {
    this.onButton.emit({ button, down, side: this.side });
  }
}
