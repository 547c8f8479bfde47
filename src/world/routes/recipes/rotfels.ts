import type { RouteSpec } from "../../records";
import type { RouteBuilder } from "../routeBuilder";
import { barePlain, canyonFloor, gorge, left, oasis, plateau, right, rockPlateau } from "./presets";

/** Up the red walls, across the high plateau, down into the gorge, and over a second table land. */
export function rotfels(route: RouteBuilder): RouteSpec {
  return route
    .alt(620).village(right, 6, true).landmark("fountain", left, 20).zone(oasis).s(300).fit(1200).wander(1460, plateau)
    .alt(640).zone(barePlain).wander(2210, plateau).alt(715).landmark("pylons", left, 140).wander(2200, plateau)
    .alt(795).landmark("rockArch", right, 90).wander(2220, plateau).alt(880).village(left, 4).wander(820, plateau)

    .alt(920).s(300, 5).c(30, 200, 6).s(300, 7.5).hairpins(3, 220, 9, 6.5, right, 26).s(250, 7).c(-30, 200, 5).s(300, 3).c(100, 900)
    .alt(1072).fit(800).zone(rockPlateau).wander(1300, plateau)
    .alt(1075).landmark("tower", left, 110).village(right, 5).wander(1500, plateau)
    .alt(1050).landmark("rockArch", left, 80).pond(90, 30, 2).wander(1600, plateau).alt(1085).wander(1300, plateau)
    .alt(1070).c(80, 900).alt(1065).zone(barePlain).landmark("cabin", right, 45).wander(1310, plateau)
    .alt(1000).landmark("dinoBones", left, 50).wander(1070, plateau)

    .alt(975).s(300, -5).c(-30, 200, -7).s(300, -9).hairpins(6, 210, -9.5, -7, left, 25)
    .zone(gorge).s(250, -8).c(30, 200, -6).s(300, -5).wander(880, canyonFloor)
    .alt(700).landmark("rockArch", right, 80).wander(1050, canyonFloor)
    .alt(690).river({ angle: 80, width: 14, depth: 12, bank: 0.9, length: 2600 }).wander(1480, canyonFloor)
    .alt(650).village(left, 6, true).landmark("market", right, 20).zone(oasis).wander(1330, plateau)
    .alt(640).wander(550, plateau).lakeFlat(left, 520, 630, { boats: 2 }).landmark("tower", right, 100).zone(gorge).wander(1360, canyonFloor)
    .alt(612).river({ angle: 100, width: 12, depth: 10, bank: 0.8, length: 2400 }).wander(1200, canyonFloor)
    .alt(600).c(60, 900).alt(605).zone(barePlain).wander(4000, plateau).alt(690).landmark("rockArch", right, 85).wander(3300, plateau)

    .alt(700).s(300, 6).c(-30, 180, 7).s(250, 8.5).hairpins(4, 200, 9, 6.5, left, 26).s(300, 7).c(30, 200, 5).s(400, 2).village(right, 4).c(60, 900)
    .alt(868).zone(rockPlateau).landmark("ufo", left, 95).wander(960, plateau).alt(860).landmark("tower", right, 100).wander(1640, plateau)
    .alt(790).c(60, 900).alt(760).zone(barePlain).village(left, 5).wander(1630, plateau)
    .alt(700).landmark("pylons", right, 130).wander(2240, plateau).alt(650).zone(oasis).wander(1250, plateau).alt(625).s(300)
    .build([0, 0], 0, 20);
}
