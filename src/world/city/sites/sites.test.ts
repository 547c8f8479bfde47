import { expect, it } from "vitest";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { sectionIndexAt } from "../../landscape/worldSections";
import { routeEntryById } from "../../routes/catalog";
import { triangleSite } from "./fairTower";
import { mainStationSite } from "./stationSquare";

const city = buildWorldLayout(routeEntryById("domrunde")!);

it("the musical dome stands beside the station, the fair tower before the triangle", () => {
  const station = city.scenery.citySites().find(({ kind }) => kind === "hbf")!;
  const section = sectionIndexAt(city, station.at);
  const square = mainStationSite(city, section)!;
  expect([Math.round(square.x), Math.round(square.z)]).toEqual([-158, -1230]);
  expect(mainStationSite(city, section + 1)).toBeNull();
  const tower = triangleSite(city)!;
  expect([Math.round(tower.x), Math.round(tower.z)]).toEqual([652, -236]);
});

it("the country has neither", () => {
  const country = buildWorldLayout(routeEntryById("rebenhang")!);
  expect([mainStationSite(country, 0), triangleSite(country)]).toEqual([null, null]);
});
