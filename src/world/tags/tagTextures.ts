import { CanvasTexture, LinearFilter, SRGBColorSpace } from "three";
import type { MarkKind } from "../../core/rideEvents";
import { paintTag, tagHeight } from "./paintTag";

const mostUnused = 24;
/** Width of a name where there is no canvas, in units of the drawing. */
const usualWidth = 256;

export interface TagTexture {
  readonly key: string;
  readonly map: CanvasTexture<HTMLCanvasElement>;
  /** Width in heights of the tag. */
  wide: number;
  users: number;
}

interface Painted extends TagTexture {
  name: string;
  marks: readonly MarkKind[];
  isPerson: boolean;
}

/** One picture for all names that look the same. Of the pictures that nobody needs, the newest are kept. */
export class TagTextures {
  /** All textures in the order in which they were last taken. */
  readonly #all = new Map<string, Painted>();

  constructor(private heightPx: number) {}

  take(name: string, marks: readonly MarkKind[], isPerson: boolean): TagTexture {
    const sorted = marks.toSorted();
    const key = `${name}|${sorted.join()}${isPerson ? "|person" : ""}`;
    const known = this.#all.get(key);
    const texture = known ?? this.#make(key, name, sorted, isPerson);
    this.#all.delete(key);
    this.#all.set(key, texture);
    texture.users++;
    return texture;
  }

  release({ key }: TagTexture): void {
    const released = this.#all.get(key);
    if (released) released.users--;
    let unused = 0;
    for (const { users } of this.#all.values()) if (users <= 0) unused++;
    for (const texture of this.#all.values()) {
      if (unused <= mostUnused) return;
      if (texture.users > 0) continue;
      this.#free(texture);
      unused--;
    }
  }

  /** Paints all names anew for another size on the screen: letters are sharp only when nothing is left to scale. */
  fitTo(heightPx: number): void {
    if (heightPx === this.heightPx) return;
    this.heightPx = heightPx;
    for (const texture of this.#all.values()) {
      if (texture.users > 0) this.#paint(texture);
      else this.#free(texture);
    }
  }

  dispose(): void {
    for (const texture of this.#all.values()) this.#free(texture);
  }

  #make(key: string, name: string, marks: readonly MarkKind[], isPerson: boolean): Painted {
    const map = new CanvasTexture(document.createElement("canvas"));
    map.colorSpace = SRGBColorSpace;
    map.generateMipmaps = false;
    map.minFilter = LinearFilter;
    const texture = { key, name, marks, isPerson, map, wide: 0, users: 0 };
    this.#paint(texture);
    return texture;
  }

  #paint(texture: Painted): void {
    const { map, name, marks, isPerson } = texture;
    texture.wide = (paintTag(map.image, name, marks, isPerson, this.heightPx / tagHeight) ?? usualWidth) / tagHeight;
    // Frees the texture on the graphics card, which has the old size.
    map.dispose();
    map.needsUpdate = true;
  }

  #free({ key, map }: Painted): void {
    map.dispose();
    this.#all.delete(key);
  }
}
