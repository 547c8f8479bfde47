import {
  cscUuids,
  cyclingPowerUuids,
  deviceInfoUuids,
  ftmsUuids,
  heartRateUuids,
} from "../../src/devices/bluetooth/uuids";
import { FakeDevice } from "./fakeDevice";

const low = (value: number) => value & 0xff;
const high = (value: number) => (value >> 8) & 0xff;
const pair = (value: number) => [low(value), high(value)];

export interface Pedalling {
  powerW?: number;
  cadenceRpm?: number;
  speedKmh?: number;
  heartRateBpm?: number;
}

/** One message of a smart trainer: speed, cadence, power, pulse. */
export const bikeData = ({ powerW = 120, cadenceRpm = 85, speedKmh = 25, heartRateBpm = 130 }: Pedalling = {}) => [
  0x44,
  0x02,
  ...pair(speedKmh * 100),
  ...pair(cadenceRpm * 2),
  ...pair(powerW),
  heartRateBpm,
];

/** A trainer of the standard kind, with its crank counted in the power service. */
export class FakeSmartTrainer extends FakeDevice {
  /** The trainer's answer to a command, as a whole message in which 1 means yes. Undefined if it stays silent. */
  word: (op: number) => number[] | undefined = (op) => [0x80, op, 1];
  #crank = { revs: 65_530, time: 64_000 };

  constructor({ address = "AA:00:00:00:00:01", hasControlPoint = true } = {}) {
    super({
      address,
      name: "Trainer",
      services: {
        [ftmsUuids.service]: {
          [ftmsUuids.feature]: { props: { read: true }, value: [2, 0x40, 0, 0, 12, 0x20, 0, 0] },
          [ftmsUuids.supportedPowerRange]: { props: { read: true }, value: [...pair(0), ...pair(2000), 1, 0] },
          [ftmsUuids.indoorBikeData]: { props: { notify: true } },
          ...(hasControlPoint && { [ftmsUuids.controlPoint]: { props: { write: true, indicate: true } } }),
        },
        [deviceInfoUuids.service]: {
          [deviceInfoUuids.manufacturer]: { props: { read: true }, value: [0x41, 0x42, 0, 0] },
        },
        [cyclingPowerUuids.service]: { [cyclingPowerUuids.measurement]: { props: { notify: true } } },
      },
    });
  }

  override answer(characteristic: string, [op = -1]: number[]): number[] | undefined {
    return characteristic === ftmsUuids.controlPoint ? this.word(op) : undefined;
  }

  say(message: readonly number[]): void {
    this.notify(ftmsUuids.indoorBikeData, message);
  }

  /**
   * Reports one more turn of the crank, which took a second at 60 rpm. At 0 rpm, repeats the last report, as sensors
   * do.
   */
  turnCrank(rpm = 60): void {
    const { revs, time } = this.#crank;
    if (rpm > 0) this.#crank = { revs: (revs + 1) % 65_536, time: (time + (1024 * 60) / rpm) % 65_536 };
    this.notify(cyclingPowerUuids.measurement, [
      0x21,
      0,
      ...pair(120),
      50,
      ...pair(this.#crank.revs),
      ...pair(this.#crank.time),
    ]);
  }

  /** Written commands, except requests for control (0) and to start (7). */
  get commands(): number[][] {
    return this.writes.filter(([op]) => op !== 0 && op !== 7);
  }

  /** All target powers that were written to it. */
  get watts(): number[] {
    return this.writes.filter(([op]) => op === 5).map(([, first = 0, second = 0]) => first + 256 * second);
  }
}

export class FakeHeartRateStrap extends FakeDevice {
  constructor(address = "AA:00:00:00:00:02") {
    super({
      address,
      name: "Gurt",
      services: { [heartRateUuids.service]: { [heartRateUuids.measurement]: { props: { notify: true } } } },
    });
  }

  beat(bpm: number): void {
    this.notify(heartRateUuids.measurement, [0, bpm]);
  }
}

/** Speed and cadence, without power. */
export class FakeCscSensor extends FakeDevice {
  constructor(address = "AA:00:00:00:00:03") {
    super({
      address,
      name: "Sensor",
      services: { [cscUuids.service]: { [cscUuids.measurement]: { props: { notify: true } } } },
    });
  }

  /** Counts since the sensor woke up; times in 1/1024 s. */
  count(wheel: { revs: number; time: number }, crank: { revs: number; time: number }): void {
    this.notify(cscUuids.measurement, [
      3,
      ...pair(wheel.revs),
      0,
      0,
      ...pair(wheel.time),
      ...pair(crank.revs),
      ...pair(crank.time),
    ]);
  }
}
