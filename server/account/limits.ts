/** How often something may happen within 15 minutes. */
export interface LimitSizes {
  /** Wrong passwords for one e-mail from one network address, so that nobody can lock others out. */
  passwordsPerAccount: number;
  passwordsPerAddress: number;
  registrationsPerAddress: number;
  /** Mails asked for by or for one e-mail, known or not. */
  mails: number;
}

export const usualLimits: LimitSizes = { passwordsPerAccount: 10, passwordsPerAddress: 100, registrationsPerAddress: 10, mails: 3 };

const windowMs = 15 * 60_000;
/** Beyond this the oldest are forgotten, so that nobody can fill the memory. */
const mostCounts = 100_000;

export type Limits = ReturnType<typeof openLimits>;

export function openLimits(sizes: LimitSizes, now: () => number) {
  const passwordsPerAccount = new Limit(sizes.passwordsPerAccount, now);
  const passwordsPerAddress = new Limit(sizes.passwordsPerAddress, now);
  const registrations = new Limit(sizes.registrationsPerAddress, now);
  const mails = new Limit(sizes.mails, now);
  return {
    /**
     * Counts a password as wrong before it is tried, or many at once would slip through. Gives what takes that back,
     * undefined when there were too many.
     */
    tryPassword(email: string, address: string): (() => void) | undefined {
      const network = networkOf(address);
      const pair = `${network} ${email}`;
      if (!passwordsPerAddress.take(network)) return undefined;
      if (passwordsPerAccount.take(pair)) return () => { passwordsPerAccount.giveBack(pair); passwordsPerAddress.giveBack(network); };
      passwordsPerAddress.giveBack(network);
      return undefined;
    },
    register: (address: string) => registrations.take(networkOf(address)),
    mail: (email: string) => mails.take(email),
  };
}

/** Counts by name, each from its first time on. */
export class Limit {
  readonly #most: number;
  readonly #now: () => number;
  /** Oldest first. */
  readonly #counts = new Map<string, { taken: number; endsAt: number }>();

  constructor(most: number, now: () => number) {
    this.#most = most;
    this.#now = now;
  }

  take(name: string): boolean {
    const now = this.#now();
    for (const [old, { endsAt }] of this.#counts) {
      if (endsAt > now && this.#counts.size <= mostCounts) break;
      this.#counts.delete(old);
    }
    const count = this.#counts.get(name) ?? { taken: 0, endsAt: now + windowMs };
    if (count.taken >= this.#most) return false;
    count.taken++;
    this.#counts.set(name, count);
    return true;
  }

  giveBack(name: string): void {
    const count = this.#counts.get(name);
    if (count && --count.taken === 0) this.#counts.delete(name);
  }
}

/** A home has one address of the old kind, and a whole network of the new one. */
function networkOf(address: string): string {
  return address.includes(".") ? address : address.split("::")[0].split(":").slice(0, 4).join(":");
}
