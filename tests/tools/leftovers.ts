/* oxlint-disable typescript/unbound-method -- each is called on its own object again */
import { Emitter } from "../../src/core/emitter";

interface Listening {
  target: EventTarget;
  type: string;
  listener: unknown;
  capture: boolean;
  signal?: AbortSignal;
}

/**
 * Counts what screens may leave behind when they close: listeners of the page and of the program's stores, timers and
 * requested frames.
 */
export function watchLeftovers() {
  const { addEventListener, removeEventListener } = EventTarget.prototype;
  const { setTimeout, clearTimeout, setInterval, clearInterval, requestAnimationFrame, cancelAnimationFrame } = window;
  const { on } = Emitter.prototype;
  let listeners: Listening[] = [];
  const pending = new Set<unknown>();

  const without = (target: EventTarget, type: string, listener: unknown, options?: boolean | EventListenerOptions) =>
    listeners.filter(
      (one) =>
        one.target !== target || one.type !== type || one.listener !== listener || one.capture !== captures(options),
    );
  EventTarget.prototype.addEventListener = function (type, listener, options) {
    addEventListener.call(this, type, listener, options);
    // Listeners of other elements disappear together with their element.
    if (this !== window && this !== document) return;
    const signal = typeof options === "object" ? options.signal : undefined;
    listeners = [
      ...without(this, type, listener, options),
      { target: this, type, listener, capture: captures(options), signal },
    ];
  };
  EventTarget.prototype.removeEventListener = function (type, listener, options) {
    removeEventListener.call(this, type, listener, options);
    listeners = without(this, type, listener, options);
  };
  Emitter.prototype.on = function (handler) {
    const stop = on.call(this, handler);
    pending.add(stop);
    return () => {
      stop();
      pending.delete(stop);
    };
  };

  const begin = <T>(id: T): T => {
    pending.add(id);
    return id;
  };
  const page = {
    setTimeout(run: () => void, ms?: number) {
      const id = begin(
        setTimeout(() => {
          pending.delete(id);
          run();
        }, ms),
      );
      return id;
    },
    clearTimeout(id?: number) {
      clearTimeout(id);
      pending.delete(id);
    },
    setInterval: (run: () => void, ms?: number) => begin(setInterval(run, ms)),
    clearInterval(id?: number) {
      clearInterval(id);
      pending.delete(id);
    },
    requestAnimationFrame(run: FrameRequestCallback) {
      const id = requestAnimationFrame((time) => {
        pending.delete(`frame ${id}`);
        run(time);
      });
      begin(`frame ${id}`);
      return id;
    },
    cancelAnimationFrame(id: number) {
      cancelAnimationFrame(id);
      pending.delete(`frame ${id}`);
    },
  };
  Object.assign(window, page);
  return {
    count: () => pending.size + listeners.filter(({ signal }) => !signal?.aborted).length,
    dispose(): void {
      Object.assign(window, {
        setTimeout,
        clearTimeout,
        setInterval,
        clearInterval,
        requestAnimationFrame,
        cancelAnimationFrame,
      });
      Object.assign(EventTarget.prototype, { addEventListener, removeEventListener });
      Emitter.prototype.on = on;
    },
  };
}

const captures = (options?: boolean | EventListenerOptions): boolean =>
  typeof options === "object" ? options.capture === true : options === true;
