import { useState } from "react";
import { ensureSimulatedDevices } from "./deviceConnector";

export type SimulatorState = "off" | "connecting" | "on";

/** What "Ohne Rad testen" does, and how far it has come. */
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
