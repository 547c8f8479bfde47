// Simulated Bluetooth devices for tests in the browser. Every export of this file becomes a command of
// "vitest/browser".
import type { BrowserCommand, BrowserCommandContext } from "vitest/node";
import { ChooserRider } from "./bleChooser.ts";
import { type Mood, SimulatedRadio, type SimulatedDevice, type Write } from "./bleRadio.ts";

interface World {
  radio: SimulatedRadio;
  rider: ChooserRider;
  end(): Promise<void>;
}

/** Simulated devices by browser, since tests run in several at once. */
const worlds = new Map<BrowserCommandContext["provider"], World>();

function running({ provider }: BrowserCommandContext): World {
  const world = worlds.get(provider);
  if (!world) throw new Error("No simulated Bluetooth: call bleStart first");
  return world;
}

/** The browser holds one set of devices: start it in the test, and call `bleStop` in `afterEach`. */
export const bleStart: BrowserCommand<[], void> = async (test) => {
  await endWorld(test);
  const browserSession = await test.context.browser()!.newBrowserCDPSession();
  const pageSession = await test.context.newCDPSession(test.page);
  const radio = new SimulatedRadio(browserSession, () => test.frame());
  const rider = new ChooserRider(pageSession);
  worlds.set(test.provider, {
    radio,
    rider,
    async end() {
      try {
        await rider.pick(null);
        await radio.stop();
      } finally {
        // A page session that stays would answer the next test's chooser a second time.
        await pageSession.detach();
        await browserSession.detach();
      }
    },
  });
  await radio.start();
  await rider.start();
};

export const bleAdd: BrowserCommand<[device: SimulatedDevice], void> = (test, device) =>
  running(test).radio.add(device);

/** What the rider picks in every chooser from now on; null closes them. */
export const blePick: BrowserCommand<[address: string | null], void> = async (test, address) => {
  const frame = await test.frame();
  await frame.evaluate((picked) => {
    globalThis.blePage!.picked = picked;
  }, address ?? "");
  await running(test).rider.pick(address);
};

/**
 * Sets how a device takes the next connect and all later ones. A link that the page itself has closed stays open in the
 * emulation: `bleDrop` it first.
 */
export const bleMood: BrowserCommand<[address: string, mood: Mood], void> = (test, address, mood) =>
  running(test).radio.setMood(address, mood);

/** Resolves when the page has the value. The driver must have subscribed. */
export const bleNotify: BrowserCommand<[address: string, characteristic: string, bytes: number[]], void> = (
  test,
  ...notification
) => running(test).radio.notify(...notification);

/** Everything that the page has written so far, oldest first. */
export const bleWrites: BrowserCommand<[], Write[]> = (test) => running(test).radio.writes;

/** The device loses its link; the page may connect again. */
export const bleDrop: BrowserCommand<[address: string], void> = (test, address) => running(test).radio.drop(address);

/** Safe at any time: it ends what the page has left open, and does nothing without a start. */
export const bleStop: BrowserCommand<[], void> = (test) => endWorld(test);

async function endWorld({ provider }: BrowserCommandContext): Promise<void> {
  const ending = worlds.get(provider);
  worlds.delete(provider);
  await ending?.end();
}

type Commands = typeof import("./bleCommands.ts");
type Call<Command> =
  Command extends BrowserCommand<infer Args, infer Result> ? (...args: Args) => Promise<Result> : never;
type Calls = { [Name in keyof Commands]: Call<Commands[Name]> };

declare module "vitest/browser" {
  interface BrowserCommands extends Calls {}
}
