import { BufferAttribute, type BufferGeometry, Mesh, MeshBasicMaterial, type Object3D, PlaneGeometry, type Texture } from "three";
import { Disposer } from "../../../core/disposer";
import { clamp } from "../../../core/numbers";
import { joinGeometries } from "../../mesh/joinGeometries";
import { fadedAt } from "./seeThrough";

const [widthM, lengthM] = [0.9, 2];
const heightM = 0.08;
/** How far out its middle lies: its edge is too soft to be seen, and the dark part must reach the wheels. */
const nearness = 0.2;

/** Where a tyre stands on the road it is dark in every light: without that, bikes hover. */
const tyre = { awayM: 0.5, widthM: 0.26, lengthM: 0.6, heightM: 0.025, darkness: 1.5 };
const quadCorners = 4;

/** A soft dark spot under a rider, drawn out away from the sun, and a small one under each tyre. */
export class BlobShadow {
  readonly mesh: Mesh<BufferGeometry, MeshBasicMaterial>;
  readonly #owned = new Disposer();
  #opacity = 0.75;
  /** How far one looks through the rider. */
  #faded = 0;
  #sunX = 0;
  #sunZ = 0;
  #stretchM = 0;
  #placedYaw = NaN;

  /** `rider` has the place and heading. */
  constructor(texture: Texture, private readonly rider: Object3D) {
    const quads = Array.from({ length: 3 }, () => new PlaneGeometry(widthM, lengthM).rotateX(-Math.PI / 2));
    const quad = this.#owned.own(joinGeometries(quads)!);
    quad.setAttribute("color", new BufferAttribute(new Float32Array(4 * quad.attributes.position.count).fill(1), 4));
    const paint = this.#owned.own(new MeshBasicMaterial({
      map: texture, vertexColors: true, transparent: true, opacity: this.#opacity, depthWrite: false, polygonOffset: true, polygonOffsetFactor: -2, polygonOffsetUnits: -8,
    }));
    this.mesh = new Mesh(quad, paint);
    this.mesh.renderOrder = 1;
    this.place();
  }

  show(opacity: number): void {
    this.mesh.visible = opacity > 0;
    this.#opacity = opacity;
    const { color } = this.mesh.geometry.attributes;
    // Whatever the large spot has, they are as dark.
    for (let i = quadCorners; i < color.count; i++) color.setW(i, tyre.darkness / Math.max(opacity, 0.01));
    color.needsUpdate = true;
    this.#placedYaw = NaN;
    this.place();
  }

  /** The direction leads away from the sun. */
  setSun(x: number, z: number, stretchM: number): void {
    if (x === this.#sunX && z === this.#sunZ && stretchM === this.#stretchM) return;
    this.#sunX = x;
    this.#sunZ = z;
    this.#stretchM = stretchM;
    this.#placedYaw = NaN;
    this.place();
  }

  place(): void {
    if (!this.mesh.visible) return;
    const yaw = this.rider.rotation.y;
    const faded = fadedAt(this.rider.position);
    if (faded === this.#faded && Math.abs(yaw - this.#placedYaw) < 0.03) return;
    this.#faded = faded;
    this.#placedYaw = yaw;
    const { position, rotation, scale, material } = this.mesh;
    const stretchM = this.#stretchM;
    if (stretchM <= 0) {
      position.set(0, heightM, 0);
      rotation.y = 0;
      scale.set(1, 1, 1);
      material.opacity = this.#opacity * (1 - faded);
      this.#placeTyres();
      return;
    }
    const beside = this.#sunX * Math.cos(yaw) - this.#sunZ * Math.sin(yaw);
    const along = this.#sunX * Math.sin(yaw) + this.#sunZ * Math.cos(yaw);
    const length = 0.5 + stretchM + 1.5 * Math.abs(along);
    position.set(nearness * stretchM * beside, heightM, nearness * stretchM * along);
    rotation.y = Math.atan2(beside, along);
    scale.set((0.5 + 1.4 * Math.abs(beside)) / widthM, 1, length / lengthM);
    material.opacity = this.#opacity * (1 - faded) * clamp(3.5 / length, 0.8, 1);
    this.#placeTyres();
  }

  /** They stay below the wheels, however the large spot is turned and drawn out. */
  #placeTyres(): void {
    const { geometry: { attributes: { position: corners } }, position, rotation, scale } = this.mesh;
    const [cos, sin] = [Math.cos(rotation.y), Math.sin(rotation.y)];
    for (let i = quadCorners; i < corners.count; i++) {
      const wheel = i < 2 * quadCorners ? 1 : -1;
      const x = (i % 2 - 0.5) * tyre.widthM - position.x;
      const z = wheel * tyre.awayM + (Math.floor(i % quadCorners / 2) - 0.5) * tyre.lengthM - position.z;
      corners.setXYZ(i, (x * cos - z * sin) / scale.x, tyre.heightM - position.y, (x * sin + z * cos) / scale.z);
    }
    corners.needsUpdate = true;
  }

  dispose(): void { this.#owned.dispose(); }
}
