import { normaliseInviteCode } from "../../src/online/groups/protocol/rides";
import { Limit, networkOf } from "../http/limit";

const mostWrong = 60;

export type FindByCode = ReturnType<typeof openCodes>;

/** Gives the function that looks things up by the codes that riders send. Wrong ones are counted wherever they are tried, so nobody can go on guessing. */
export function openCodes(steadyNow: () => number) {
  const wrong = new Limit(mostWrong, steadyNow);
  return async <Found>(typed: string, address: string, find: (code: string) => Promise<Found | undefined>): Promise<Found | "rate" | "gone"> => {
    const network = networkOf(address);
    if (!wrong.take(network)) return "rate";
    const code = normaliseInviteCode(typed);
    const found = code === undefined ? undefined : await find(code);
    if (found === undefined) return "gone";
    wrong.giveBack(network);
    return found;
  };
}
