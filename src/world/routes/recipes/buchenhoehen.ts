import type { RouteSpec } from "../../records";
import type { RouteBuilder } from "../routeBuilder";
import { denseWoods, heath, left, meadowLand, openLand, pineWoods, poplarMeadow, right, rollingHills } from "./presets";

/** Never flat: beech woods, heath and pastures, with one steep climb to a long ridge. */
export function buchenhoehen(route: RouteBuilder): RouteSpec {
  return route
    .alt(300).village(left, 8, true).landmark("fountain", right, 20).s(300).fit(1000).zone(meadowLand).wander(1200, rollingHills)
    .alt(335).landmark("church", left, 60).wander(810, rollingHills)
    .alt(318).river({ angle: 75, width: 9, depth: 8, bank: 0.55, length: 2400 }).wander(700, rollingHills)

    .alt(330).zone(denseWoods).s(300, 5).c(30, 150, 6).s(250, 8).hairpins(3, 200, 9, 6.5, left, 27).s(200, 10).c(-30, 140, 6).s(250, 4)
    .c(70, 450).alt(478).fit(500).landmark("tower", right, 110).wander(670, rollingHills)

    .alt(470).through(right, 6, false, 40).wander(1200, rollingHills)
    .alt(405).zone(openLand).wander(700, rollingHills).alt(372).wander(500, rollingHills).lakeFlat(left, 260, 368, { boats: 2 }).c(-40, 450)
    .alt(380).wander(1130, rollingHills).alt(420).windpark(5).wander(910, rollingHills)
    .alt(455).c(100, 500).alt(462).zone(pineWoods).village(left, 5).wander(880, rollingHills)
    .alt(505).landmark("cabin", right, 50).landmark("tower", left, 90, 600).wander(840, rollingHills)
    .alt(518).zone(heath).landmark("stoneCircle", left, 55).wander(570, rollingHills).alt(470).wander(930, rollingHills)
    .alt(430).river({ angle: 105, width: 8, depth: 7, bank: 0.6, length: 2200, meander: 90 }).wander(570, rollingHills).c(60, 500)
    .alt(422).zone(denseWoods).village(right, 7, true).wander(770, rollingHills)
    .alt(395).pond(80, 38, 3, 900).wander(1050, rollingHills).alt(445).landmark("castle", left, 150).wander(1400, rollingHills)
    .alt(372).zone(meadowLand).wander(790, rollingHills).alt(345).c(40, 500)
    .alt(338).village(left, 6).wander(660, rollingHills).alt(332).wander(960, rollingHills)
    .lakeFlat(right, 300, 328, { boats: 2 }).landmark("cabin", left, 85).wander(880, rollingHills)
    .alt(372).wander(870, rollingHills).alt(360).c(40, 500)
    .alt(352).zone(poplarMeadow).river({ angle: 70, width: 11, depth: 8, bank: 0.5, length: 2600 }).wander(970, rollingHills)
    .alt(318).village(right, 5, true).wander(1010, rollingHills).alt(370).zone(openLand).windpark(3, left).wander(1320, rollingHills)
    .alt(330).wander(1080, rollingHills).alt(305).c(90, 500).alt(298).zone().s(300)
    .build([0, 0], 0);
}
