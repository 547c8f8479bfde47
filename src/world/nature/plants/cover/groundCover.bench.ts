import { bench } from "../../../../../tests/tools/bench";
import { bytesPerCall } from "../../../../../tests/tools/bytesPerCall";
import { buildWorldLayout } from "../../../landscape/worldLayout";
import { qualityPreset } from "../../../quality/preset";
import { tiers } from "../../../quality/tiers";
import { routeEntryById } from "../../../routes/catalog";
import { groundBeside } from "../../../view/scenery/groundBeside";
import { GroundCover } from "./groundCover";

/** Most triangles that grass may have at each quality. */
const mostTriangles = { low: 60_000, medium: 150_000, high: 300_000, ultra: 450_000 };

bench("grass around a rider on klippenkueste", ({ count, time }) => {
  const world = buildWorldLayout(routeEntryById("klippenkueste")!);
  const heightAt = (x: number, z: number) => world.grid.heightAt(x, z);
  for (const tier of tiers) {
    const cover = new GroundCover({
      world,
      uniforms: { uTime: { value: 0 } },
      heightAt,
      groundAt: groundBeside(world, heightAt),
      radius: qualityPreset(tier, false).veg.grass,
      models: new Map(),
      low: tier === "low",
    });
    const place = { x: 0, z: 0, dirX: 0, dirZ: 0, alt: 0, grade: 0 };
    let at = 10_000;
    // Not measured: in a ride, the ground's own meshes have asked for this land before.
    for (; at < 10_600; at += 3) {
      world.route.pointAt(at, place);
      cover.refresh(place.x, place.z, true);
    }
    count(
      `triangles, ${tier}`,
      cover.meshes.reduce(
        (sum, { count: plants, geometry }) => sum + (plants * geometry.attributes.position.count) / 3,
        0,
      ),
      mostTriangles[tier],
    );
    let stepM = 0.28;
    const ride = () => {
      at += stepM;
      if (at < 10_000 || at > 10_600) stepM = -stepM;
      world.route.pointAt(at, place);
      cover.refresh(place.x, place.z);
    };
    time(`a frame at 60 km/h, ${tier}`, ride);
    if (tier === "high") {
      for (let i = 0; i < 5000; i++) cover.refresh(place.x, place.z);
      count(
        "bytes of a frame between two builds",
        bytesPerCall(() => cover.refresh(place.x, place.z)),
        100,
      );
    }
    cover.dispose();
  }
});
