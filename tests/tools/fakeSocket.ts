import type { ClientMessage } from "../../src/online/groups/protocol/messages";

const closed = 3;

/**
 * The program's end of a connection to the service, whose other end the test holds. Also stands in for the global
 * `WebSocket`.
 */
export class FakeSocket extends EventTarget {
  static readonly OPEN = 1;
  readyState = 0;
  bufferedAmount = 0;
  readonly said: ClientMessage[] = [];

  send(text: string): void {
    this.said.push(JSON.parse(text) as ClientMessage);
  }
  close(): void {
    this.readyState = closed;
  }

  open(): void {
    if (this.readyState === closed) return;
    this.readyState = FakeSocket.OPEN;
    this.dispatchEvent(new Event("open"));
  }

  hear(message: object): void {
    this.hearText(JSON.stringify(message));
  }
  hearText(text: string): void {
    this.dispatchEvent(new MessageEvent("message", { data: text }));
  }

  cut(): void {
    if (this.readyState === closed) return;
    this.readyState = closed;
    this.dispatchEvent(new Event("close"));
  }
}
