import type { Bytes } from "../../core/bytes";
import { logDeviceBytes } from "../../core/deviceLog";
import type { DeviceLink } from "../bluetooth/deviceLink";
import { withTimeout } from "../bluetooth/timeout";
import { ftmsUuids } from "../bluetooth/uuids";
import {
  encodeRequestControl,
  encodeStart,
  parseControlPointResponse,
  type ControlPointResponse,
} from "./ftmsMessages";

const answerMs = 3000;
const notPermitted = 5;

interface Request {
  op: number | undefined;
  end(answer: ControlPointResponse | null): void;
}

/**
 * The trainer's control point, which takes commands, over one link. Callers must wait for an answer before they ask
 * again.
 */
export class ControlPoint {
  readonly #link: DeviceLink;
  readonly #source: string;
  #hasControl = false;
  #asked: Request | null = null;

  constructor(link: DeviceLink, source: string) {
    this.#link = link;
    this.#source = source;
  }

  async listen(): Promise<void> {
    await this.#link.subscribe(ftmsUuids.service, ftmsUuids.controlPoint, "Control Point", (message) => {
      logDeviceBytes("in", this.#source, "CP", message);
      const answer = parseControlPointResponse(message);
      // A slow trainer may still be answering the command before this one.
      if (answer && answer.requestOp === this.#asked?.op) this.#asked.end(answer);
    });
  }

  /**
   * Asks for control, unless the program has it already. Rejects when the trainer refuses or doesn't answer: another
   * program may have control.
   */
  async takeControl(): Promise<void> {
    if (this.#hasControl) return;
    const answer = await this.#ask("Kontrolle anfordern", encodeRequestControl());
    this.#hasControl = answer?.ok ?? false;
    if (!this.#hasControl) throw new Error("Trainer gibt keine Kontrolle frei. Andere App verbunden?");
    await this.#ask("Start", encodeStart());
  }

  /**
   * Sends a command and returns the answer, null when none came in time or the link has ended. If the trainer has taken
   * control back, asks for it and sends the command once more.
   */
  async command(label: string, bytes: Bytes): Promise<ControlPointResponse | null> {
    const answer = await this.#ask(label, bytes);
    if (answer?.result !== notPermitted) return answer;
    this.#hasControl = false;
    await this.takeControl();
    return this.#ask(label, bytes);
  }

  /** Ends the wait for an answer. Call it when the link has ended. */
  close(): void {
    this.#asked?.end(null);
  }

  async #ask(label: string, bytes: Bytes): Promise<ControlPointResponse | null> {
    // The program listens from before the write on: some trainers answer before they confirm it.
    const answered = new Promise<ControlPointResponse | null>((end) => {
      this.#asked = { op: bytes[0], end };
    });
    logDeviceBytes("out", this.#source, label, bytes);
    try {
      await this.#link.write(ftmsUuids.service, ftmsUuids.controlPoint, label, bytes);
      return await withTimeout(answered, answerMs, label).catch(() => null);
    } finally {
      this.#asked = null;
    }
  }
}
