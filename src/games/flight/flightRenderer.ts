import type { GameRenderer } from "../records";
import type { FlightState } from "./flightState";

export function createFlightRenderer(): GameRenderer<FlightState> {
  return { draw() {}, event() {} };
}
