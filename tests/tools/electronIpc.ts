import { EventEmitter } from "node:events";
import type { WebContents } from "./electronContents";

export interface IpcEvent {
  sender: WebContents;
  senderFrame: { url: string; parent: object | null };
}

type Handler = (event: IpcEvent, ...args: unknown[]) => unknown;

/** Of the whole host, or of one window. */
export class IpcMain extends EventEmitter {
  readonly #handlers = new Map<string, Handler>();

  handle(channel: string, handler: Handler): void {
    this.#handlers.set(channel, handler);
  }

  /** The host has ended, and what it registered with it. */
  clear(): void {
    this.#handlers.clear();
    this.removeAllListeners();
  }

  async answer(event: IpcEvent, channel: string, args: unknown[]): Promise<unknown> {
    const handler = this.#handlers.get(channel);
    if (!handler) throw new Error(`No handler registered for '${channel}'`);
    return handler(event, ...args);
  }
}

export const ipcMain = new IpcMain();
