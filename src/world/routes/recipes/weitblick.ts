import type { RouteSpec } from "../../records";
import type { RouteBuilder } from "../routeBuilder";
import {
  countryside, denseWoods, heath, left, meadowLand, openFields, openLand, parkland, pineWoods, poplarMeadow, right, rollingHills,
} from "./presets";

/** A whole day's ride through open country. */
export function weitblick(route: RouteBuilder): RouteSpec {
  return route
    .alt(180).village(left, 10, true).landmark("market", right, 20).s(300).fit(1500).zone(openFields).wander(1980, countryside)
    .alt(195).river({ angle: 75, width: 12, depth: 7, bank: 0.5 }).wander(2640, countryside)
    .alt(186).landmark("tower", right, 90).wander(2190, countryside).alt(212).zone(parkland).village(right, 8, true).wander(670, countryside)
    .alt(238).wander(1820, countryside).lakeFlat(right, 300, 228, { boats: 1 }).wander(1760, countryside)
    .alt(252).windpark(5, right).c(-50, 600).wander(1850, countryside)
    .alt(240).zone(denseWoods).through(right, 7, false, 50).wander(2340, countryside).alt(262).c(50, 600).wander(2150, countryside)
    .alt(248).c(90, 600).alt(244).fit(800).zone(meadowLand).village(left, 5).wander(1790, countryside)

    .alt(265).wander(2550, rollingHills).alt(318).landmark("castle", left, 180).wander(1660, rollingHills)
    .alt(270).zone(heath).bends(4, 80, 45, 220).wander(2220, countryside)
    .alt(240).landmark("cropCircle", right, 60).wander(1480, countryside).lakeFlat(left, 400, 232, { boats: 2 }).wander(1730, countryside)
    .alt(248).village(left, 9, true).c(-40, 600).zone(poplarMeadow).wander(1360, countryside)
    .alt(226).windpark(4, left).river({ angle: 100, width: 10, depth: 7, bank: 0.5 }).wander(1560, countryside)
    .alt(236).landmark("pylons", right, 120).c(40, 600).wander(1930, countryside)
    .alt(258).pond(85, 36).landmark("church", left, 70).wander(1940, countryside).alt(270).c(90, 600)

    .alt(276).zone(pineWoods).through(right, 5, true, 45).wander(2790, countryside).alt(262).village(left, 7).wander(2480, countryside)
    .lakeFlat(right, 350, 258, { boats: 1 }).landmark("strawMan", right, 32).wander(2960, countryside)
    .alt(285).village(right, 4).wander(2530, rollingHills).alt(352).landmark("cabin", right, 50).wander(1880, rollingHills)
    .alt(300).zone(openLand).bends(4, 75, 50, 250, left).wander(2140, countryside)
    .alt(268).village(right, 8, true).c(-40, 600).wander(2460, countryside)
    .alt(250).landmark("tower", right, 90).zone(openFields).through(left, 5, true, 40).wander(1390, countryside)
    .alt(236).c(40, 600).village(left, 6).landmark("fountain", left, 20).wander(720, countryside).alt(222).c(90, 600)

    .alt(216).zone(parkland).river({ angle: 70, width: 14, depth: 7, bank: 0.5 }).wander(1900, countryside)
    .alt(240).windpark(5).wander(1960, countryside).alt(236).zone(denseWoods).lakeFlat(left, 280, 230, { boats: 1 }).wander(1790, countryside)
    .alt(254).landmark("church", left, 70).through(left, 6, false, 45).wander(1960, countryside)
    .alt(232).zone(meadowLand).pond(80, 40).wander(2190, countryside).alt(210).village(left, 6, true).wander(3000, countryside)
    .alt(192).zone(poplarMeadow).river({ angle: 80, width: 9, depth: 7, bank: 0.5 }).wander(3000, countryside)
    .alt(204).landmark("tower", right, 90).wander(1870, countryside).alt(188).village(right, 5).landmark("pylons", left, 130).wander(1750, countryside)
    .alt(175).zone(openFields).c(90, 600).alt(182).s(300)
    .build([0, 0], 0, 20);
}
