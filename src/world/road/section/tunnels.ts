import { type BufferGeometry, ExtrudeGeometry, Shape, Vector2 } from "three";
import { hash3 } from "../../routes/random";
import { dryM, groundMix } from "../../terrain/tiles/groundMix";
import type { RoadKit } from "../roadKit";
import { extrudeAlongRoute, type StripVertex } from "./extrude";
import { mountainCover, portalFace, tunnelVault } from "./profiles";
import { isInSection, type RoadSection } from "./roadSection";
import type { SectionMeshes } from "./sectionMeshes";
import { type Stand, standMatrix } from "./stands";
import { setGroundMix } from "./vergeMix";

const portalM = 1.4;

/** Vault, the mountain over it, portals and lamps. */
export function addTunnels(section: RoadSection, kit: RoadKit, meshes: SectionMeshes): void {
  const { route, start, from, to } = section;
  const lamps: Stand[] = [];
  for (const [t0, t1] of section.tunnels) {
    const vault = [Math.max(from, t0), Math.min(to, t1)] as const;
    if (vault[1] - vault[0] > 0.5) {
      meshes.add(extrudeAlongRoute(route, ...vault, tunnelVault, { step: 2, vScale: 5, uMeters: 5 }, start), kit.tunnelInner);
    }
    const cover = [Math.max(from, t0 + 1), Math.min(to, t1 - 1)] as const;
    if (cover[1] - cover[0] > 0.5) {
      const rock = extrudeAlongRoute(route, ...cover, mountainCover, { step: 4, vScale: 10, move: roughen }, start);
      coverWithRock(rock, route.altAt(t0) + 8);
      meshes.add(rock, kit.terrainMat);
    }
    for (const [d, h] of [[t0, -portalM], [t1, 0]] as const) {
      if (isInSection(section, d)) meshes.add(portal(h).applyMatrix4(standMatrix(route, start, { d, lat: 0, h: 0, turnRad: 0 })), kit.stoneMat);
    }
    for (let d = t0 + 6; d < t1 - 3; d += 10) if (isInSection(section, d)) lamps.push({ d, lat: 0, h: 6.85, turnRad: 0 });
  }
  meshes.addMany(kit.lamp, kit.lampMat, lamps.map((lamp) => standMatrix(route, start, lamp)), false);
}

function roughen(vertex: StripVertex): void {
  const shift = hash3(Math.round(vertex.x / 3), Math.round(vertex.z / 3), 77) - 0.5;
  vertex.x += 1.2 * shift;
  vertex.y += 2.2 * shift;
}

function coverWithRock(geometry: BufferGeometry, meadowM: number): void {
  const { position } = geometry.attributes;
  const mix = groundMix(position.count);
  for (let i = 0; i < position.count; i++) mix.aMix[4 * i] = position.getY(i) > meadowM ? 0.55 : 1;
  mix.aTint.fill(0.4);
  mix.aWl.fill(dryM);
  setGroundMix(geometry, mix);
}

function portal(behindM: number): BufferGeometry {
  const face = new Shape(portalFace.map(([x, y]) => new Vector2(x, y)));
  const geometry = new ExtrudeGeometry(face, { depth: portalM, bevelEnabled: false }).translate(0, 0, behindM);
  const { uv } = geometry.attributes;
  for (let i = 0; i < uv.count; i++) uv.setXY(i, uv.getX(i) / 4, uv.getY(i) / 4);
  return geometry;
}
