import { normaliseInviteCode } from "../../src/online/groups/protocol/rides";
import { Limit, networkOf } from "../http/limit";
import { dayMs } from "./keptFor";

const mostWrong = 60;

export type FindByCode = ReturnType<typeof openCodes>;

/**
 * Gives the function that looks things up by the codes that riders send. Wrong ones are counted wherever they are tried, so nobody can go on guessing.
 * What was right at an address stays open there for a day, also to those who share it with somebody who guesses.
 */
export function openCodes(steadyNow: () => number) {
  const wrong = new Limit(mostWrong, steadyNow);
  const right = new Limit(Infinity, steadyNow, dayMs);
  return async <Found>(typed: string, address: string, find: (code: string) => Promise<Found | undefined>): Promise<Found | "rate" | "gone"> => {
    const network = networkOf(address);
    const code = normaliseInviteCode(typed);
    const use = `${network} ${code}`;
    const wasRight = right.has(use);
    if (!wasRight && !wrong.take(network)) return "rate";
    const found = code === undefined ? undefined : await find(code);
    if (found === undefined) return "gone";
    if (!wasRight) wrong.giveBack(network);
    right.take(use);
    return found;
  };
}
