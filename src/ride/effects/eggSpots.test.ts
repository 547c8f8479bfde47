import { afterEach, expect, it } from "vitest";
import { partyShipSpot } from "../../world/city/sites/eggs";
import { buildWorldLayout } from "../../world/landscape/worldLayout";
import { routeEntryById } from "../../world/routes/catalog";
import { eggSpots } from "./eggSpots";

const spotsOf = (id: string) => eggSpots(buildWorldLayout(routeEntryById(id)!));

afterEach(() => { partyShipSpot.gesetzt = false; });

it.each(["domrunde", "rebenhang", "klippenkueste"])("gives each surprise of %s a moment of its own", (id) => {
  const seenM = spotsOf(id).map((spot) => spot.seenM).sort((a, b) => a - b);
  expect(Math.min(...seenM.slice(1).map((atM, i) => atM - seenM[i]))).toBeGreaterThanOrEqual(30);
});

it("celebrates the city's eleven scenes where riders see them: above the bridge and the carnival's float, and over the ship wherever it is", () => {
  const spots = spotsOf("domrunde");
  expect([spots.length, Math.min(...spots.map(({ y }) => y)) > 45]).toEqual([11, true]);
  const [float, gnomes] = spots;
  expect(float.y - gnomes.y).toBeGreaterThan(3);
  const [ship] = spots.filter(({ now }) => now);
  expect(ship.now!()).toMatchObject({ x: ship.x, z: ship.z });
  Object.assign(partyShipSpot, { x: 5, z: 6, gesetzt: true });
  expect(ship.now!()).toMatchObject({ x: 5, z: 6 });
});
