import type { ScriptedInput } from "../preview/gameScript";
import { flightConstants } from "./flightLevels";
import { nextRing, ringPower, type FlightState, type FlightStorm } from "./flightState";
import { straightWayAt } from "./way";

const lookAheadS = 1.2;

/**
 * Acts for a simulated rider: pedals exactly what the next ring asks for and, if `dodges` is true, keeps clear of
 * storms.
 */
export function pilot(state: FlightState, input: ScriptedInput, dodges: boolean): void {
  const ring = nextRing(state);
  if (ring) input.powerW = ringPower(state, ring);
  input.cadenceRpm = 85;
  input.held.clear();
  const storm = dodges && state.storms.find((one) => isInTheWay(state, one));
  if (storm) input.held.add(straightWayAt(state, storm.x) >= storm.y ? "up" : "down");
}

function isInTheWay({ x, speed, alt, targetAlt, nudge }: FlightState, storm: FlightStorm): boolean {
  const reach = storm.r + flightConstants.stormMargin;
  const ahead = storm.x - x;
  if (storm.hit || ahead < -reach || ahead > lookAheadS * speed + reach) return false;
  const undisturbed = targetAlt - flightConstants.dodge * nudge;
  return Math.min(Math.abs(undisturbed - storm.y), Math.abs(alt - storm.y)) < reach + 2;
}
