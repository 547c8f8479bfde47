import { type BufferGeometry, Group, Mesh, MeshStandardMaterial } from "three";
import type { Disposer } from "../../../core/disposer";
import type { ArchLook } from "./archLook";
import { archGlowTexture, buildArchBanner, buildArchFrame } from "./archShape";
import { bannerTexture } from "./bannerTexture";

/** Geometries, materials and textures that the arches of one route share. */
export class ArchParts {
  readonly #glow;
  readonly #banner;
  readonly #frames = new Map<number, { shape: BufferGeometry; material: MeshStandardMaterial }>();
  readonly #banners = new Map<string, MeshStandardMaterial>();

  constructor(private readonly owned: Disposer) {
    this.#glow = owned.own(archGlowTexture());
    this.#banner = owned.own(buildArchBanner());
  }

  /** Builds an arch at the origin, for riders who come along the z axis. */
  arch(look: ArchLook, isEnd: boolean): Group {
    const { shape, material } = this.#frame(look.accent);
    const frame = new Mesh(shape, material);
    frame.castShadow = frame.receiveShadow = true;
    const banner = new Mesh(this.#banner, this.#paint(look, isEnd));
    banner.receiveShadow = true;
    return new Group().add(frame, banner);
  }

  #frame(accent: number) {
    let frame = this.#frames.get(accent);
    if (!frame) {
      frame = {
        shape: this.owned.own(buildArchFrame(accent)),
        material: this.owned.own(
          new MeshStandardMaterial({
            vertexColors: true,
            roughness: 0.45,
            metalness: 0.1,
            emissive: accent,
            emissiveIntensity: 1.6,
            emissiveMap: this.#glow,
          }),
        ),
      };
      this.#frames.set(accent, frame);
    }
    return frame;
  }

  #paint(look: ArchLook, isEnd: boolean): MeshStandardMaterial {
    const key = JSON.stringify([look, isEnd]);
    let paint = this.#banners.get(key);
    if (!paint) {
      const map = bannerTexture(look, isEnd);
      if (map) this.owned.own(map);
      paint = this.owned.own(
        new MeshStandardMaterial(
          map
            ? { map, emissiveMap: map, emissive: 0xffffff, emissiveIntensity: 0.32, roughness: 0.7 }
            : { color: look.accent, roughness: 0.7 },
        ),
      );
      this.#banners.set(key, paint);
    }
    return paint;
  }
}
