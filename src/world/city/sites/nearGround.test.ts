import { MeshStandardMaterial } from "three";
import { expect, it, onTestFinished } from "vitest";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { qualityPreset } from "../../quality/preset";
import { besideRoute } from "../../routes/besideRoute";
import { routeEntryById } from "../../routes/catalog";
import { Terrain } from "../../terrain/terrain";
import { nearGround } from "./nearGround";

const city = buildWorldLayout(routeEntryById("domrunde")!);

it.each(["low", "high"] as const)(
  "on %s, a path that is laid while its lawn is far lies on it when riders come",
  (tier) => {
    const preset = qualityPreset(tier, false);
    const { x, z } = city.route.pointAt(700);
    const drawn = (minLod: number) => {
      const terrain = Object.assign(new Terrain(city, new MeshStandardMaterial()), { minLod, near0: 100, near1: 200 });
      onTestFinished(() => terrain.dispose());
      while (!terrain.update(x, z, Infinity));
      return terrain;
    };
    const [far, near] = [drawn(2), drawn(preset.terrainMinLod)];
    const groundAt = nearGround({ layout: city, groundAt: (atX, atZ) => far.heightAt(atX, atZ), preset });
    const places = [650, 670, 690, 710, 730, 750].flatMap((d) =>
      [19.4, 21, 22.8].map((out) => besideRoute(city.route, d, out)),
    );
    const offM = places.map((place) => groundAt(place.x, place.z) - near.heightAt(place.x, place.z));
    expect(Math.max(...offM.map(Math.abs))).toBeLessThan(0.03);
    // Distant ground does lie lower there: otherwise the path would fit without any care.
    expect(
      Math.max(...places.map((place) => near.heightAt(place.x, place.z) - far.heightAt(place.x, place.z))),
    ).toBeGreaterThan(0.06);
  },
);
