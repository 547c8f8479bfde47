import { Disposer } from "../../core/disposer";
import { Emitter } from "../../core/emitter";

interface TabMessage {
  id: string;
  /** The tab is leaving. */
  bye?: true;
}

/** The part of a broadcast channel that the guard needs. */
export interface TabChannel {
  postMessage(message: TabMessage): void;
  addEventListener(type: "message", listener: (event: { data: unknown }) => void): void;
  close(): void;
}

const heartbeatMs = 2000;
const expiryMs = 6000;

/** Counts the program's other tabs: two of them take each other's devices away. */
export class TabGuard {
  readonly onChange = new Emitter();
  readonly #openChannel: () => TabChannel | undefined;
  #count = 0;

  constructor(openChannel: () => TabChannel | undefined) {
    this.#openChannel = openChannel;
  }

  get count(): number {
    return this.#count;
  }

  /** Starts to look for other tabs. Returns the function that ends it. */
  watch(): () => void {
    const channel = this.#openChannel();
    if (!channel) return () => {};
    const watching = new Disposer();
    const id = Math.random().toString(36).slice(2);
    const heardAt = new Map<string, number>();
    let postedAt = 0;

    const prune = () => {
      const now = Date.now();
      for (const [peer, at] of heardAt) if (now - at > expiryMs) heardAt.delete(peer);
      this.#setCount(heardAt.size);
    };
    const post = () => {
      postedAt = Date.now();
      channel.postMessage({ id });
      prune();
    };
    const leave = () => channel.postMessage({ id, bye: true });

    channel.addEventListener("message", ({ data }) => {
      const { id: peer, bye } = (data ?? {}) as Partial<TabMessage>;
      if (typeof peer !== "string" || peer === id) return;
      if (bye === true) heardAt.delete(peer);
      else heardAt.set(peer, Date.now());
      prune();
      // A hidden tab's timers hardly run, but messages still reach it.
      if (bye !== true && Date.now() - postedAt >= heartbeatMs) post();
    });
    watching.defer(() => channel.close());
    watching.defer(leave);
    const timer = setInterval(post, heartbeatMs);
    watching.defer(() => clearInterval(timer));
    // Outside of a page, as in tests, there is no `addEventListener`.
    globalThis.addEventListener?.("pagehide", leave);
    watching.defer(() => globalThis.removeEventListener?.("pagehide", leave));
    post();
    return () => watching.dispose();
  }

  #setCount(count: number): void {
    if (count === this.#count) return;
    this.#count = count;
    this.onChange.emit();
  }
}

const tabGuard = new TabGuard(() => {
  // Some browsers have no `BroadcastChannel`, and Firefox refuses it to riders who block cookies.
  try {
    return new BroadcastChannel("tarnwell-tabs");
  } catch {
    return undefined;
  }
});

export const watchOtherTabs = (): (() => void) => tabGuard.watch();
export const otherTabCount = (): number => tabGuard.count;
export const otherTabsChanged = tabGuard.onChange;
