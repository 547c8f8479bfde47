import { afterEach, expect, it } from "vitest";
import { oncePer } from "../../core/oncePer";
import { partyShipSpot } from "../../world/city/sites/eggs";
import { buildWorldLayout } from "../../world/landscape/worldLayout";
import { routeEntryById } from "../../world/routes/catalog";
import { eggSpots } from "./eggSpots";

const layoutOf = oncePer(buildWorldLayout);
const worldOf = (id: string) => layoutOf(routeEntryById(id)!);
const spotsOf = (id: string) => eggSpots(worldOf(id));

afterEach(() => {
  partyShipSpot.gesetzt = false;
});

it.each(["domrunde", "rebenhang", "klippenkueste"])("gives each surprise of %s a moment of its own", (id) => {
  const seenM = spotsOf(id)
    .map((spot) => spot.seenM)
    .sort((a, b) => a - b);
  expect(Math.min(...seenM.slice(1).map((atM, i) => atM - seenM[i]))).toBeGreaterThanOrEqual(30);
});

it.each(["klippenkueste", "buchenhoehen"])(
  "tells of what riders of %s can see: well ahead in the picture, and neither behind a hill nor below a cliff",
  (id) => {
    const { route, grid, field } = worldOf(id);
    const hidden = spotsOf(id).filter(({ x, y, z, seenM }) => {
      const eye = route.pointAt(seenM);
      const [toX, toZ] = [x - eye.x, z - eye.z];
      const aside =
        (Math.abs(Math.atan2(toZ * eye.dirX - toX * eye.dirZ, toX * eye.dirX + toZ * eye.dirZ)) * 180) / Math.PI;
      const isBehindLand = [0.2, 0.4, 0.6, 0.8].some(
        (share) =>
          grid.heightAt(eye.x + share * toX, eye.z + share * toZ) > eye.alt + 2 + share * (y + 2 - eye.alt - 2),
      );
      return aside > 36 || isBehindLand || y < (field.waterAt(x, z) ?? -Infinity);
    });
    expect(hidden).toEqual([]);
  },
);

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
