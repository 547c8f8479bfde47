import { BufferGeometry, Group, InstancedMesh, Matrix4, MeshBasicMaterial } from "three";
import { lampSpots } from "../../../src/world/nature/lamps/lampSpots";
import { decorContract } from "../check/decor";
import type { ModelFacts } from "../check/model";
import { vertices } from "../check/vertices";
import { names } from "./recipes";

export const contract = decorContract(names, {
  triangles: (name) => [/fountain|well|brunnen|market/.test(name) ? 1200 : 400, 250],
  more: lampFaults,
  cheapest: "bench_wood",
});

/** The bulb that the program hangs into a lamp: how far below the lamp's spot, and about half its width and height. */
const bulb = { belowM: 0.12, halfWidthM: 0.2, halfHeightM: 0.12 };

/** Checks that the bulb hangs below a roof, and that nothing pierces it. */
function lampFaults(name: string, { document, middle, lowestM }: ModelFacts): string[] {
  // The program centres what it loads.
  const places = vertices(document).map((place) => place.sub({ x: middle[0], y: lowestM, z: middle[2] }));
  const mesh = Object.assign(
    new InstancedMesh(new BufferGeometry().setFromPoints(places), new MeshBasicMaterial(), 1),
    { name },
  );
  mesh.setMatrixAt(0, new Matrix4());
  const spot = lampSpots(new Group().add(mesh)).at(0)?.head;
  if (!spot) return [];
  const out = places.map(({ x, y, z }) => ({
    aside: Math.hypot(x - spot.x, z - spot.z),
    up: y - (spot.y - bulb.belowM),
  }));
  const isInside = out.some(({ aside, up }) => Math.hypot(aside / bulb.halfWidthM, up / bulb.halfHeightM) < 0.8);
  const isBelowRoof = out.some(({ aside, up }) => aside < 0.3 && up > 0 && up < 0.5);
  return [
    ...(isInside ? ["its bulb is pierced"] : []),
    ...(isBelowRoof ? [] : [`its bulb hangs in the air, ${spot.z.toFixed(2)} m before its middle`]),
  ];
}
