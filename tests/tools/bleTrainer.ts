import { build, type Rolldown } from "vite";
import { ftmsUuids } from "../../src/devices/bluetooth/uuids";
import type { SimulatedDevice } from "./bleRadio";

const { service, indoorBikeData, controlPoint } = ftmsUuids;
const yes = Object.fromEntries([0, 5, 7, 0x11].map((op) => [op, [0x80, op, 1]]));

/** A trainer that agrees to whatever the program asks of it. */
export const simulatedTrainer: SimulatedDevice = {
  address: "AA:00:00:00:00:01",
  name: "Trainer",
  services: {
    [service]: {
      [indoorBikeData]: { props: { notify: true } },
      [controlPoint]: { props: { write: true, indicate: true }, answers: yes },
    },
  },
};

/** `blePage.ts` as a script, for pages that simulated devices connect to. */
export async function blePageScript(): Promise<string> {
  const built = (await build({
    configFile: false,
    logLevel: "error",
    publicDir: false,
    build: { write: false, lib: { entry: "tests/tools/blePage.ts", formats: ["iife"], name: "unused" } },
  })) as Rolldown.RolldownOutput[];
  return built[0].output[0].code;
}
