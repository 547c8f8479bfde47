import type { RouteSpec } from "../../records";
import type { RouteBuilder } from "../routeBuilder";
import { denseWoods, lakeHills, lakeShore, left, meadowLand, pineWoods, poplarMeadow, right } from "./presets";

/**
 * Twelve lakes inside of the loop, with the road around each of them. Large ones side by side would leave no room for a
 * road across the loop: that needs smaller ones with a long hill between them.
 */
export function spiegelsee(route: RouteBuilder): RouteSpec {
  /** Follows the water for `len` metres, to beside the middle of a lake. */
  const shore = (len: number, altitude: number, radius: number, gap: number, boats: number) =>
    route.alt(406).wander(len, lakeShore).alt(altitude).lake(right, radius, { gap, drop: 3, boats });
  const around = () => route.c(30, 700);
  const hill = (len: number, altitude: number) => route.wander(len, lakeHills).alt(altitude);

  route.alt(406).village(left, 9, true).landmark("fountain", left, 20).s(250).fit(400).zone(denseWoods);
  shore(570, 407, 600, 75, 4).landmark("pier", right, 70).landmark("duck", right, 108, 70);
  around();
  hill(610, 413).through(right, 8, true, 32).wander(500, lakeShore);
  shore(810, 408, 550, 72, 3);
  around().zone(meadowLand);
  hill(690, 415).landmark("tower", left, 95).wander(500, lakeShore);
  shore(500, 407, 550, 80, 2);
  around().zone();
  route.alt(406).wander(650, lakeShore).river({ angle: 80, width: 12, depth: 6, bank: 0.5, length: 1800 }).fit(400);
  shore(500, 407, 600, 78, 4).landmark("pier", right, 64);
  around().zone(pineWoods);
  hill(500, 414).village(left, 6).wander(500, lakeShore);
  shore(660, 408, 700, 85, 6);
  around();
  hill(500, 413).pond(-75, 34).wander(500, lakeShore).zone(poplarMeadow);
  route.lake(left, 280, { gap: 60, boats: 1 });
  shore(790, 407, 650, 75, 3);
  around();
  hill(500, 415).village(left, 7).wander(500, lakeShore);
  shore(600, 408, 600, 80, 4).landmark("pier", right, 70);
  around().zone(meadowLand);
  hill(670, 414).windpark(4, left).wander(500, lakeShore);
  shore(620, 407, 700, 76, 5);
  around().zone(denseWoods);
  hill(580, 413).through(right, 7, true, 32).wander(500, lakeShore);
  shore(640, 408, 650, 80, 3);
  around().zone();
  route
    .alt(406)
    .wander(960, lakeShore)
    .river({ angle: 100, width: 10, depth: 6, bank: 0.55, length: 1800 })
    .wander(500, lakeShore);
  shore(760, 407, 600, 74, 3).landmark("tower", left, 90);
  around().zone(poplarMeadow);
  hill(530, 414).village(right, 6, true).wander(500, lakeShore).lake(left, 300, { gap: 60, boats: 1 });
  shore(600, 408, 550, 82, 2);
  around().zone();
  hill(500, 415).pond(-80, 38).wander(500, lakeShore);
  shore(770, 407, 550, 75, 2);
  return around().s(200).build([0, 0], 0);
}
