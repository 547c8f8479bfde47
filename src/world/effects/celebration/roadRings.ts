import { BufferAttribute, DynamicDrawUsage, Group, Mesh, MeshBasicMaterial, PlaneGeometry } from "three";
import { Disposer } from "../../../core/disposer";
import { smoothStep } from "../../../core/easing";
import { clamp } from "../../../core/numbers";
import { roadTopAt } from "../../landscape/groundUse";
import type { TerrainField } from "../../records";
import { roadHalfWidthM } from "../../routes/roadProfile";
import { isRingOver, ringLight, ringRadiusM } from "./cheerLight";
import { dimAtNight, lightOnRoad, ringTexture } from "./cheerMaterials";

const cells = 20;
const aboveM = 0.05;
/** Least difference in height at which a road counts as another one, above or below the ring's own. */
const sameRoadM = 2.5;

interface Ring {
  mesh: Mesh<PlaneGeometry, MeshBasicMaterial>;
  startS: number;
  strength: number;
  light: number;
  isOn: boolean;
}

/** Rings of light that run outwards over the road. */
export class RoadRings {
  readonly group = new Group();
  readonly #owned = new Disposer();
  readonly #rings: readonly Ring[];

  constructor(
    count: number,
    isFancy: boolean,
    private readonly field?: Pick<TerrainField, "roads">,
  ) {
    const map = this.#owned.own(ringTexture(isFancy));
    this.#rings = Array.from({ length: count }, () => {
      const geometry = this.#owned.own(new PlaneGeometry(2, 2, cells, cells));
      const corners = geometry.attributes.position.count;
      geometry.setAttribute("color", new BufferAttribute(new Float32Array(4 * corners).fill(1), 4));
      for (const name of ["position", "uv", "color"])
        (geometry.attributes[name] as BufferAttribute).setUsage(DynamicDrawUsage);
      const material = this.#owned.own(new MeshBasicMaterial({ ...lightOnRoad, map, vertexColors: true }));
      const mesh = Object.assign(new Mesh(geometry, material), {
        frustumCulled: false,
        visible: false,
        renderOrder: 2,
      });
      this.group.add(mesh);
      const ring: Ring = { mesh, startS: -Infinity, strength: 0, light: 0, isOn: false };
      dimAtNight(mesh, () => ring.light);
      return ring;
    });
  }

  /** `dirX` and `dirZ` are the road's direction. */
  pulse(
    x: number,
    y: number,
    z: number,
    colour: number,
    strength: number,
    time: number,
    dirX: number,
    dirZ: number,
  ): void {
    const share = clamp(strength, 0, 1);
    if (!(share > 0) || !Number.isFinite(x + y + z)) return;
    const ring =
      this.#rings.find(({ isOn }) => !isOn) ??
      this.#rings.reduce((oldest, other) => (other.startS < oldest.startS ? other : oldest));
    ring.isOn = true;
    ring.startS = time;
    ring.strength = share;
    ring.mesh.position.set(x, y + aboveM, z);
    ring.mesh.material.color.set(colour);
    ring.light = 0;
    this.#layOnRoad(ring, y, dirX, dirZ);
  }

  update(time: number): void {
    for (const ring of this.#rings) {
      if (!ring.isOn) continue;
      const { mesh, strength } = ring;
      const ageS = time - ring.startS;
      ring.isOn = mesh.visible = !isRingOver(ageS);
      if (!ring.isOn) continue;
      ring.light = ringLight(ageS, strength);
      this.#widen(mesh.geometry, ringRadiusM(ageS, strength));
    }
  }

  dispose(): void {
    this.group.clear();
    this.#owned.dispose();
  }

  /**
   * Lays a ring's mesh over all that it will reach, rising and falling with the road. Beside the road there is no
   * light: verges are rough, and bridges end.
   */
  #layOnRoad({ mesh, strength }: Ring, y: number, dirX: number, dirZ: number): void {
    const { position, color } = mesh.geometry.attributes;
    const reachM = ringRadiusM(Infinity, strength);
    for (let i = 0; i < position.count; i++) {
      const ahead = reachM * (1 - (2 * Math.floor(i / (cells + 1))) / cells);
      const right = reachM * ((2 * (i % (cells + 1))) / cells - 1);
      const x = dirX * ahead - dirZ * right;
      const z = dirZ * ahead + dirX * right;
      const road = this.field && roadTopAt(this.field, mesh.position.x + x, mesh.position.z + z);
      // Level beyond the edge: a corner of the mesh that hung lower would pull its light into the asphalt.
      const riseM = road ? road.y - y : 0;
      const isOnRoad = Math.abs(riseM) < sameRoadM;
      position.setXYZ(i, x, isOnRoad ? riseM : 0, z);
      color.setW(i, !road ? 1 : isOnRoad ? 1 - smoothStep(roadHalfWidthM - 0.4, roadHalfWidthM + 0.9, road.awayM) : 0);
    }
    position.needsUpdate = color.needsUpdate = true;
  }

  #widen({ attributes: { position, uv } }: PlaneGeometry, radiusM: number): void {
    for (let i = 0; i < position.count; i++)
      uv.setXY(i, 0.5 + position.getX(i) / (2 * radiusM), 0.5 + position.getZ(i) / (2 * radiusM));
    uv.needsUpdate = true;
  }
}
