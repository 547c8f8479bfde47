import { afterEach, expect, it } from "vitest";
import { onProgramLink } from "./programLinks";

const stops: (() => void)[] = [];
afterEach(() => {
  for (const stop of stops.splice(0)) stop();
});

/** Takes all links that begin with `start`, and returns a list that collects them. */
function taker(start: string): string[] {
  const taken: string[] = [];
  stops.push(onProgramLink((link) => link.startsWith(start) && taken.push(link) > 0));
  return taken;
}

const open = (detail: unknown) => dispatchEvent(new CustomEvent("tarnwell-link", { detail }));

it("keeps a link until somebody comes whose it is, and gives it to one only", () => {
  const groups = taker("tarnwell://group/");
  open("strava=1&key=a");
  open("tarnwell://group/ABC234");
  for (const detail of [undefined, 7, "strava=1".padEnd(4097, "x")]) open(detail);
  expect([groups, taker("strava="), taker("strava=")]).toEqual([["tarnwell://group/ABC234"], ["strava=1&key=a"], []]);
});
