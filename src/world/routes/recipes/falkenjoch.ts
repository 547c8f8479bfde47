import type { RouteSpec } from "../../records";
import type { RouteBuilder } from "../routeBuilder";
import { alpineValley, heath, left, meadowLand, pineWoods, right } from "./presets";

/** Up one valley, over the high pass with its tunnel, and home over a second, lower saddle. */
export function falkenjoch(route: RouteBuilder): RouteSpec {
  return route
    .alt(720).village(right, 9, true).landmark("fountain", right, 20).s(400).fit(1500)
    .zone(meadowLand).river({ angle: 80, width: 14, depth: 7, bank: 0.5, length: 2600 }).wander(1790, alpineValley)
    .alt(765).village(left, 6).wander(1680, alpineValley).lakeFlat(right, 420, 790, { boats: 2 }).landmark("cabin", left, 90)
    .zone(pineWoods).wander(2850, alpineValley).alt(860).landmark("church", left, 60).wander(2140, alpineValley)
    .alt(915).c(90, 450).alt(930).fit(600).village(right, 5, true).wander(1180, alpineValley)

    .alt(980).s(300, 4).c(30, 220, 5).s(400, 6.5).c(-35, 160, 7).s(350, 7.5).hairpins(6, 260, 9, 6.5, right, 27)
    .s(400, 8).c(40, 140, 7).s(300, 9.5).s(200, 10).s(250, 8.5).c(-35, 180, 7)
    .zone(heath).hairpins(7, 240, 8.5, 6, left, 25).s(350, 7.5).c(35, 250, 6.5).s(350, 8).tunnel(260, 6).s(250, 5).c(-35, 300, 4).s(300, 2)
    .landmark("cabin", right, 40).pond(-95, 46).s(300, 0).landmark("summitCross", left, 55)

    .s(400, -6).c(40, 200, -7).s(500, -8).hairpins(5, 280, -8.5, -6, left, 27).s(400, -9).s(250, -11).s(400, -8).c(-30, 300, -7).s(600, -7)
    .zone(pineWoods).hairpins(4, 300, -8, -6, right, 28).s(500, -6).landmark("cabin", right, 50)
    .c(20, 400, -5).s(800, -4).s(600, -3).c(60, 600)

    .alt(1040).zone(meadowLand).through(left, 6, false, 35).wander(1160, alpineValley)
    .alt(1000).river({ angle: 70, width: 12, depth: 7, bank: 0.5, length: 2400 }).wander(540, alpineValley)
    .alt(950).wander(1650, alpineValley).lakeFlat(left, 500, 930, { boats: 3 }).zone(pineWoods).wander(870, alpineValley)
    .alt(870).village(right, 8, true).wander(1370, alpineValley).alt(810).landmark("tower", left, 120).wander(2210, alpineValley)
    .alt(745).c(90, 500).alt(735).zone(meadowLand).wander(3600, alpineValley).alt(760).village(right, 4).wander(1310, alpineValley)

    .alt(790).zone(pineWoods).s(300, 4).c(-25, 250, 5).s(400, 7).hairpins(4, 240, 8, 6, left, 27).s(300, 6).c(25, 250, 4).s(300, 1)
    .landmark("cabin", left, 45)
    .s(300, -4).c(30, 220, -6).s(400, -8).hairpins(3, 260, -8, -6, right, 28).s(400, -6).c(-30, 300, -5).s(500, -3)

    .zone(meadowLand).wander(3000, alpineValley).alt(760).landmark("church", right, 60).wander(1670, alpineValley)
    .alt(735).c(90, 500).alt(722).zone().s(300)
    .build([0, 0], 0, 18);
}
