import type { CDPSession } from "playwright";

/** The rider in front of the browser's device chooser. */
export class ChooserRider {
  readonly #page: CDPSession;
  #wanted: string | null = null;
  #open: { id: string; addresses: string[] } | undefined;
  #answeredId = "";

  /** `page` is a session with the page that asks: choosers are reported on no other. */
  constructor(page: CDPSession) {
    this.#page = page;
  }

  async start(): Promise<void> {
    this.#page.on("DeviceAccess.deviceRequestPrompted", ({ id, devices }) => {
      // One chooser is reported again and again, and a second answer crashes the browser.
      if (id === this.#answeredId) return;
      this.#open = { id, addresses: devices.map((device) => device.id) };
      this.#answer().catch(() => {});
    });
    await this.#page.send("DeviceAccess.enable");
  }

  /** Waits for a device that isn't listed yet; null closes the chooser. */
  async pick(address: string | null): Promise<void> {
    this.#wanted = address;
    await this.#answer();
  }

  async #answer(): Promise<void> {
    const open = this.#open;
    const deviceId = this.#wanted;
    if (!open || (deviceId && !open.addresses.includes(deviceId))) return;
    this.#open = undefined;
    this.#answeredId = open.id;
    if (deviceId) await this.#page.send("DeviceAccess.selectPrompt", { id: open.id, deviceId });
    else await this.#page.send("DeviceAccess.cancelPrompt", { id: open.id });
  }
}
