import { BufferGeometry, ExtrudeGeometry, Float32BufferAttribute, Shape, Vector2 } from "three";
import { besideRoute } from "../../routes/besideRoute";
import { hash3 } from "../../routes/random";
import { dryM, groundMix, sampleGroundMix } from "../../terrain/tiles/groundMix";
import type { RoadKit } from "../roadKit";
import { extrudeAlongRoute, type StripVertex } from "./extrude";
import { mountainCover, onSide, portalFace, tunnelKerb, tunnelVault } from "./profiles";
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
      for (const profile of [tunnelVault, onSide(tunnelKerb, -1), tunnelKerb]) {
        meshes.add(extrudeAlongRoute(route, ...vault, profile, { step: 2, vScale: 5, uMeters: 5 }, start), kit.tunnelInner);
      }
    }
    const cover = [Math.max(from, t0 + 1), Math.min(to, t1 - 1)] as const;
    if (cover[1] - cover[0] > 0.5) {
      const rock = extrudeAlongRoute(route, ...cover, mountainCover, { step: 4, vScale: 10, move: roughen }, start);
      coverWithRock(section, rock, route.altAt(t0) + 8);
      meshes.add(rock, kit.terrainMat);
    }
    for (const [d, coverD, behindM] of [[t0, t0 + 1, -portalM], [t1, t1 - 1, 0]] as const) {
      if (!isInSection(section, d)) continue;
      meshes.add(portal(behindM).applyMatrix4(standMatrix(route, start, { d, lat: 0, h: 0, turnRad: 0 })), kit.stoneMat);
      if (t1 - t0 <= 2.5) continue;
      const face = rockFace(section, d + behindM + portalM / 2, coverD);
      coverWithRock(section, face, route.altAt(t0) + 8);
      meshes.add(face, kit.terrainMat);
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

/** Closes the gap between the portal's wall and the mountain behind it. */
function rockFace({ route, start }: RoadSection, portalD: number, coverD: number): BufferGeometry {
  const isEntry = portalD < coverD;
  const rim = mountainCover.map(([lat, h]) => [Math.min(7.8, Math.max(-7.8, lat)), Math.min(8.6, Math.max(-0.3, h))] as const);
  const position: number[] = [];
  const uv: number[] = [];
  const index: number[] = [];
  const add = (distanceM: number, lat: number, h: number) => {
    const { x, z, alt } = besideRoute(route, distanceM, lat);
    const vertex: StripVertex = { x, y: alt + h, z, lat, h, distanceM };
    if (distanceM === coverD) roughen(vertex);
    position.push(vertex.x - start.x, vertex.y, vertex.z - start.z);
    uv.push(lat / 10, h / 10);
  };
  mountainCover.forEach(([lat, h], k) => {
    add(portalD, ...rim[k]);
    add(coverD, lat, h);
    if (k === 0) return;
    const [inner, outer] = [2 * k, 2 * k + 1];
    const faces = [inner - 2, outer - 2, outer, inner - 2, outer, inner];
    index.push(...isEntry ? faces.reverse() : faces);
  });
  const face = new BufferGeometry()
    .setAttribute("position", new Float32BufferAttribute(position, 3))
    .setAttribute("uv", new Float32BufferAttribute(uv, 2))
    .setIndex(index);
  face.computeVertexNormals();
  return face;
}

/** Rock with some grass on top, below the land's own snow. */
function coverWithRock({ world, start }: RoadSection, geometry: BufferGeometry, meadowM: number): void {
  const { position } = geometry.attributes;
  const mix = groundMix(position.count);
  for (let i = 0; i < position.count; i++) {
    const y = position.getY(i);
    sampleGroundMix(world, position.getX(i) + start.x, position.getZ(i) + start.z, y, 1, i, mix);
    mix.aMix.set([y > meadowM ? 0.55 : 1, 0, 0], 4 * i);
  }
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
