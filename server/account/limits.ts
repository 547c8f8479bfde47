import { Limit, networkOf } from "../http/limit";

/** How often something may happen within 15 minutes or, for names with `AtOnce`, at the same moment. */
export interface LimitSizes {
  /** Wrong passwords for one e-mail from one network address, so that nobody can lock others out. */
  passwordsPerAccount: number;
  passwordsPerAddress: number;
  /**
   * Requests with passwords under way at the same moment. Two are worked on while the others wait, and nobody waits so
   * long that they give up.
   */
  passwordsAtOnce: number;
  passwordsAtOncePerAddress: number;
  /** Enough for an evening on which a whole club registers from one house. */
  registrationsPerAddress: number;
  /** Mails that may be asked for with one e-mail address, whether it has an account or not. */
  mails: number;
  mailsPerAddress: number;
}

export const usualLimits: LimitSizes = {
  passwordsPerAccount: 10,
  passwordsPerAddress: 100,
  passwordsAtOnce: 12,
  passwordsAtOncePerAddress: 4,
  registrationsPerAddress: 60,
  mails: 3,
  mailsPerAddress: 20,
};

/** `steadyNow` counts milliseconds and never jumps, as the machine's clock may. */
export function openLimits(sizes: LimitSizes, steadyNow: () => number) {
  const passwordsPerAccount = new Limit(sizes.passwordsPerAccount, steadyNow);
  const passwordsPerAddress = new Limit(sizes.passwordsPerAddress, steadyNow);
  const passwordsAtOnce = new Limit(sizes.passwordsAtOnce, steadyNow, Infinity);
  const passwordsAtOncePerAddress = new Limit(sizes.passwordsAtOncePerAddress, steadyNow, Infinity);
  const registrations = new Limit(sizes.registrationsPerAddress, steadyNow);
  const mails = new Limit(sizes.mails, steadyNow);
  const mailsPerAddress = new Limit(sizes.mailsPerAddress, steadyNow);
  return {
    /**
     * Counts a password as wrong before it is tried, or many at once would slip through. Returns a function that takes
     * that back, or undefined if there were too many.
     */
    tryPassword(email: string, address: string): (() => void) | undefined {
      const network = networkOf(address);
      return takeAll([passwordsPerAddress, network], [passwordsPerAccount, `${network} ${email}`]);
    },
    /**
     * Admits a request with a password. Returns a function to call at its end, or undefined if the wait would be too
     * long.
     */
    enterPassword: (address: string) =>
      takeAll([passwordsAtOncePerAddress, networkOf(address)], [passwordsAtOnce, "all"]),
    register: (address: string) => registrations.take(networkOf(address)),
    mail: (email: string, address: string) =>
      takeAll([mailsPerAddress, networkOf(address)], [mails, email]) !== undefined,
  };
}

/** Counts once for each limit, or for none if one of them is used up. Returns a function that takes it back. */
function takeAll(...wanted: [limit: Limit, name: string][]): (() => void) | undefined {
  const refused = wanted.findIndex(([limit, name]) => !limit.take(name));
  const giveBack = (taken: typeof wanted) => {
    for (const [limit, name] of taken) limit.giveBack(name);
  };
  if (refused < 0) return () => giveBack(wanted);
  giveBack(wanted.slice(0, refused));
  return undefined;
}
