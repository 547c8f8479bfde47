import { normaliseInviteCode } from "../../src/online/groups/protocol/rides";
import { Limit, networkOf } from "../http/limit";
import { dayMs } from "./keptFor";

const mostWrong = 60;

export type Codes = ReturnType<typeof openCodes>;

/**
 * Looks things up by the codes that riders send. Wrong ones are counted wherever they are tried, so nobody can go on
 * guessing. A code that an address knows stays open there for a day, also to those who share it with somebody who
 * guesses.
 */
export function openCodes(steadyNow: () => number) {
  const wrong = new Limit(mostWrong, steadyNow);
  const known = new Limit(Infinity, steadyNow, dayMs);
  const useOf = (code: string | undefined, address: string) => `${networkOf(address)} ${code}`;
  return {
    /** Remembers a code that the service itself has given to somebody at this address. */
    tell(code: string, address: string): void {
      known.take(useOf(code, address));
    },

    async find<Found>(
      typed: string,
      address: string,
      find: (code: string) => Promise<Found | undefined>,
    ): Promise<Found | "rate" | "gone"> {
      const network = networkOf(address);
      const code = normaliseInviteCode(typed);
      const isKnown = known.has(useOf(code, address));
      if (!isKnown && !wrong.take(network)) return "rate";
      const found = code === undefined ? undefined : await find(code);
      if (found === undefined) return "gone";
      if (!isKnown) wrong.giveBack(network);
      known.take(useOf(code, address));
      return found;
    },
  };
}
