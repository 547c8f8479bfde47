import { DoubleSide, type IUniform, MeshStandardMaterial, type MeshStandardMaterialParameters, Vector2 } from "three";
import { Disposer } from "../../../../core/disposer";
import { surfaceKinds } from "../../../files/models/surfaceKinds";
import { applyPhotoTextures } from "../../../terrain/surface/photoSurface";
import type { PhotoTexturePacks } from "../../../terrain/surface/photoTexturePacks";
import { makeArchNormalMap, makeBallastTexture, makeLockFenceTexture } from "./bridgeTextures";
import { addFenceShine } from "./fenceShine";
import { addNightGlow } from "./nightGlow";

/** What everything by the river is drawn with: bridges, ships, railway, promenade. */
export class BridgeMaterials {
  readonly #owned = new Disposer();
  readonly matt = this.#material({ roughness: 0.86 });
  readonly stein = this.#material({ roughness: 0.9 });
  readonly stahl = this.#material({ roughness: 0.5, metalness: 0.35 });
  readonly seil = this.#material({ roughness: 0.45, metalness: 0.3 });
  readonly glas = this.#material({ roughness: 0.12, metalness: 0.55, envMapIntensity: 1.3 });
  #bogen: MeshStandardMaterial | undefined;
  #zaun: MeshStandardMaterial | undefined;
  #gleis: MeshStandardMaterial | undefined;
  #hasPhotos = false;

  /** `nacht` runs from 0 by day to 1 at night. */
  constructor(readonly nacht: IUniform<number> = { value: 0 }) {
    // No brighter and no paler than this, or our tone mapping would turn all that shines white.
    addNightGlow(this.seil, { nacht, name: "seil", strength: 0.45, reachM: 16 });
    addNightGlow(this.glas, { nacht, name: "glas", strength: 0.6, colour: [1, 0.46, 0.07] });
  }

  /** Riveted steel, for beams with texture coordinates. */
  get bogen(): MeshStandardMaterial {
    return (this.#bogen ??= addNightGlow(
      this.#material({
        roughness: 0.55,
        metalness: 0.3,
        normalMap: this.#owned.own(makeArchNormalMap()),
        normalScale: new Vector2(0.6, 0.6),
      }),
      { nacht: this.nacht, name: "bogen", strength: 0.5, reachM: 16 },
    ));
  }

  /** The fence full of padlocks. */
  get zaun(): MeshStandardMaterial {
    return (this.#zaun ??= addFenceShine(
      addNightGlow(
        this.#material({
          map: this.#owned.own(makeLockFenceTexture()),
          vertexColors: false,
          alphaTest: 0.5,
          alphaToCoverage: true,
          side: DoubleSide,
          roughness: 0.32,
          metalness: 0.55,
          envMapIntensity: 1.4,
        }),
        { nacht: this.nacht, name: "zaun", strength: 0.22 },
      ),
      undefined,
    ));
  }

  /** The bed of a railway. */
  get gleis(): MeshStandardMaterial {
    return (this.#gleis ??= this.#material({ map: this.#owned.own(makeBallastTexture()), roughness: 0.95 }));
  }

  /** Lays photos over the stone, once. */
  usePhotos(packs: PhotoTexturePacks | undefined): void {
    if (this.#hasPhotos || !packs?.on) return;
    this.#hasPhotos = true;
    applyPhotoTextures(this.stein, packs, surfaceKinds.stein);
  }

  dispose(): void {
    this.#owned.dispose();
  }

  #material(options: MeshStandardMaterialParameters): MeshStandardMaterial {
    return this.#owned.own(new MeshStandardMaterial({ vertexColors: true, metalness: 0, ...options }));
  }
}

let shared: BridgeMaterials | undefined;

/** Returns the given materials, or a shared set for callers that have none. */
export const sharedBridgeMaterials = (materials?: BridgeMaterials): BridgeMaterials =>
  materials ?? (shared ??= new BridgeMaterials());
