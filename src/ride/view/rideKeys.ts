import type { ControllerAction } from "../../core/records";
import type { ActionHandler } from "../hud/useChart";
import type { RideSession } from "../session/rideSession";

export interface PressedRide {
  session: RideSession;
  hud: ActionHandler;
}

type Press = (ride: PressedRide, down: boolean) => void;

interface RideKeys {
  /** Labels of the keys in the table of controls. */
  caps: string;
  /**
   * What each key does, by its place on the keyboard (`code`). Plus and minus go by the character, since they lie
   * elsewhere in other countries.
   */
  keys: Readonly<Partial<Record<string, Press>>>;
  /** Whether the keys also work behind the card at the finish. */
  atFinish?: boolean;
}

const steer =
  (dir: -1 | 1): Press =>
  ({ session }, down) =>
    session.steerKey(`key:${dir}`, dir, down);
const shift =
  (by: -1 | 1): Press =>
  ({ session }) =>
    session.shiftGear(by);
const watts =
  (byW: number): Press =>
  ({ session }) =>
    session.stepErg(byW);
const button =
  (action: ControllerAction): Press =>
  ({ session }) =>
    void session.action(action);

/** Keys for steering, the only ones that are held. */
export const steerKeys: RideKeys["keys"] = { ArrowLeft: steer(-1), ArrowRight: steer(1) };

/**
 * What the keyboard does in a ride. Escape is missing, since it pauses every kind of ride, and so are the keys for
 * greetings and phrases, which `usePhrasePicker` takes.
 */
export const rideKeys = {
  steer: { caps: "← →", keys: { ...steerKeys, ArrowUp: ({ session }) => void session.forkPick(0) } },
  gears: { caps: ", .", keys: { Comma: shift(-1), Period: shift(1) } },
  chart: { caps: "D", keys: { KeyD: ({ hud }) => void hud("up") } },
  ergToggle: { caps: "F", keys: { KeyF: ({ session }) => session.toggleErg() } },
  ergStep: {
    caps: "+ −",
    keys: {
      "+": watts(5),
      NumpadAdd: watts(5),
      Equal: watts(5),
      "-": watts(-5),
      NumpadSubtract: watts(-5),
      Minus: watts(-5),
      PageUp: watts(10),
      PageDown: watts(-10),
    },
  },
  boost: { caps: "B", keys: { KeyB: button("special") } },
  view: { caps: "V", keys: { KeyV: button("view") }, atFinish: true },
} satisfies Record<string, RideKeys>;

/** Does what a key stands for. Returns false if it means nothing right now. */
export function pressRideKey(ride: PressedRide, { key, code, repeat }: KeyboardEvent): boolean {
  const name = key === "+" || key === "-" ? key : code;
  const row = Object.values<RideKeys>(rideKeys).find(({ keys }) => keys[name]);
  const { phase } = ride.session;
  if (!row || !(phase === "ride" || phase === "countdown" || (phase === "finish" && row.atFinish))) return false;
  if (!repeat) row.keys[name]?.(ride, true);
  return true;
}
