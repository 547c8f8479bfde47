import { EventEmitter } from "node:events";
import type { WebContents } from "./electronContents";

export interface IpcEvent {
  sender: WebContents;
  senderFrame: { url: string; parent: object | null };
}

type Handler = (event: IpcEvent, ...args: unknown[]) => unknown;

/** Receives the messages of all pages, or of one window's page. */
export class IpcMain extends EventEmitter {
  readonly #handlers = new Map<string, Handler>();

  handle(channel: string, handler: Handler): void {
    this.#handlers.set(channel, handler);
  }

  /** Forgets what the host has registered, once it has ended. */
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
