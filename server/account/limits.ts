import { Limit, networkOf } from "../http/limit";

/** How often something may happen within 15 minutes. */
export interface LimitSizes {
  /** Wrong passwords for one e-mail from one network address, so that nobody can lock others out. */
  passwordsPerAccount: number;
  passwordsPerAddress: number;
  /** Requests with passwords under way at the same moment: two are worked on, the others wait, and nobody so long that they give up. */
  passwordsAtOnce: number;
  passwordsAtOncePerAddress: number;
  /** Enough for an evening on which a whole club registers from one house. */
  registrationsPerAddress: number;
  /** Mails asked for by or for one e-mail, known or not. */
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

export type Limits = ReturnType<typeof openLimits>;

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
     * Counts a password as wrong before it is tried, or many at once would slip through. Gives what takes that back,
     * undefined when there were too many.
     */
    tryPassword(email: string, address: string): (() => void) | undefined {
      const network = networkOf(address);
      return takeAll([passwordsPerAddress, network], [passwordsPerAccount, `${network} ${email}`]);
    },
    /** Gives what makes room for the next one, undefined when the wait would be too long. */
    enterPassword: (address: string) =>
      takeAll([passwordsAtOncePerAddress, networkOf(address)], [passwordsAtOnce, "all"]),
    register: (address: string) => registrations.take(networkOf(address)),
    mail: (email: string, address: string) =>
      takeAll([mailsPerAddress, networkOf(address)], [mails, email]) !== undefined,
  };
}

/** Takes one of each limit, or nothing. Gives what gives them back. */
function takeAll(...wanted: [limit: Limit, name: string][]): (() => void) | undefined {
  const refused = wanted.findIndex(([limit, name]) => !limit.take(name));
  const giveBack = (taken: typeof wanted) => {
    for (const [limit, name] of taken) limit.giveBack(name);
  };
  if (refused < 0) return () => giveBack(wanted);
  giveBack(wanted.slice(0, refused));
  return undefined;
}
