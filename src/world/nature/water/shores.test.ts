import { type BufferGeometry, DataTexture, type Mesh, Vector3 } from "three";
import { describe, expect, it } from "vitest";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { routeCatalog } from "../../routes/catalog";
import { WaterSystem } from "./waterSystem";

/** Yields the start and the middle of each edge on the outline. Such edges belong to a single triangle. */
function* outline({
  index,
  attributes: { position },
}: BufferGeometry): Generator<[x: number, y: number, z: number, vertex: number]> {
  const edges = new Map<string, [number, number] | undefined>();
  // Edges are matched by the places of their ends: where a ring closes, two vertices share one place.
  const place = (vertex: number) => [position.getX(vertex), position.getZ(vertex)].map((at) => at.toFixed(2)).join();
  for (let i = 0; i < index!.count; i++) {
    const [a, b] = [index!.getX(i), index!.getX(i % 3 === 2 ? i - 2 : i + 1)];
    const key = [place(a), place(b)].toSorted().join(" ");
    edges.set(key, edges.has(key) ? undefined : [a, b]);
  }
  for (const edge of edges.values()) {
    if (!edge) continue;
    const [a, b] = edge.map((vertex) => new Vector3().fromBufferAttribute(position, vertex));
    yield [...a.toArray(), edge[0]];
    yield [...a.lerp(b, 0.5).toArray(), edge[0]];
  }
}

describe.each(routeCatalog.map((entry) => [entry.id, entry] as const))("along %s", (_, entry) => {
  const world = buildWorldLayout(entry);
  const { field, grid, route, links, coast } = world;

  it("all water ends in the ground", () => {
    const water = new WaterSystem(world, { waterNormals: new DataTexture(new Uint8Array(4)) }, new Vector3(0, 1, 0));
    const surfaces = [
      ...water.features.map(({ make }) => make()),
      ...(coast ? [water.group.getObjectByName("sea") as Mesh] : []),
    ];
    const hanging = surfaces.flatMap(({ geometry, position }, surface) => {
      const { aShore } = geometry.attributes;
      // Only the sea's edge below the land is checked: at its far edge, water ends in haze.
      return Array.from(outline(geometry))
        .filter(([, , , vertex]) => surface < water.features.length || aShore.getX(vertex) < -10)
        .map(([x, y, z]) => ({
          surface,
          x: x + position.x,
          z: z + position.z,
          overM: y + position.y - grid.heightAt(x + position.x, z + position.z),
        }))
        // Points in a river don't count: where two rivers meet, one ends in the other.
        .filter(({ overM, x, z }) => overM > 0 && field.riverClear(x, z) > 0);
    });
    expect(hanging).toEqual([]);
    water.dispose();
  });

  it("no water reaches a road", () => {
    for (const { count, xs, zs, alts } of [route, ...links.map((link) => link.route)]) {
      for (let i = 0; i < count; i++) {
        const river = field.riverAt(xs[i], zs[i]);
        const level = Math.max(
          field.waterAt(xs[i], zs[i]) ?? -Infinity,
          river && river.d < field.riverWidth(river.river) ? river.alt : -Infinity,
        );
        if (alts[i] < level + 0.5) expect.fail(`${alts[i]} m at sample ${i}, water at ${level} m`);
      }
    }
  });
});
