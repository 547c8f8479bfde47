import { useState } from "react";
import { ensureSimulatedDevices } from "./deviceConnector";

export type SimulatorState = "off" | "connecting" | "on";

/**
 * Connects simulated devices for the button "Ohne Rad testen" (try without a bike), and tells how far that has come.
 */
export function useSimulator(): { state: SimulatorState; connect: () => void } {
  const [state, setState] = useState<SimulatorState>("off");
  const connect = () => {
    setState("connecting");
    ensureSimulatedDevices().then(
      () => setState("on"),
      (error: unknown) => {
        console.warn("Simulator", error);
        setState("off");
      },
    );
  };
  return { state, connect };
}
