import {
  AdditiveBlending,
  BoxGeometry,
  BufferAttribute,
  type BufferGeometry,
  DoubleSide,
  Group,
  InstancedMesh,
  LineBasicMaterial,
  LineSegments,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  type MeshStandardMaterialParameters,
} from "three";
import { Disposer } from "../../../core/disposer";
import { modelGeometry } from "../../files/models/modelGeometry";
import type { ModelPart, WorldModel } from "../../files/models/worldModel";
import type { BuildSite } from "../../landscape/buildSite";
import type { ThemeId } from "../../records";
import { shadeAsGround } from "../../shaders/hiddenSky";
import { keepThinThings, swellTogether, thinShadowMaterial } from "../../shaders/thinThings";
import { applyGroundPhotos, applyPhotoTextures } from "../../terrain/surface/photoSurface";
import { lightPanes, litPanesOf } from "../buildings/litPanes";
import { isSheltered, regionTint, snowOnThings } from "../buildings/regionTint";
import { clearPartRules } from "../catalog/clearParts";
import { baseModelName } from "../catalog/modelSpec";
import { propModels } from "../catalog/propModels";
import { stallColours } from "../catalog/stallGoods";
import { personColorApplier, personColors } from "../people/personColors";
import { ModelShelf } from "../placement/modelShelf";
import { preferLowModels } from "./decorModelNames";
import { withSnowyRoofs } from "./snowyRoofs";

type ClearKind = "glass" | "foil";

/** What all decor of one world shares: a few materials, and each model's shape, made when it is first needed. */
export class DecorKit extends ModelShelf {
  readonly #owned = new Disposer();
  readonly #geometries = new Map<string, BufferGeometry | undefined>();
  readonly #clears = new Map<string, { geometry: BufferGeometry; kind: ClearKind } | undefined>();

  readonly material = this.#standard({ roughness: 0.82 });
  /**
   * Like `material`, but for instanced meshes: one material that draws both changes its shader twice a frame, and
   * leaves kilobytes of garbage each time.
   */
  readonly #manyMaterial = this.#standard({ roughness: 0.82 });
  readonly #manyShadow = this.#owned.own(thinShadowMaterial());
  readonly decalMaterial = this.#standard({
    roughness: 0.95,
    transparent: true,
    depthWrite: false,
    polygonOffset: true,
    polygonOffsetFactor: -2,
    polygonOffsetUnits: -4,
  });
  readonly clearMaterials: Readonly<Record<ClearKind, MeshStandardMaterial>> = {
    glass: this.#standard({ roughness: 0.1, transparent: true, opacity: 0.32, depthWrite: false, side: DoubleSide }),
    foil: this.#standard({ roughness: 0.6, transparent: true, opacity: 0.6, depthWrite: false, side: DoubleSide }),
  };
  readonly wireMaterial = this.#owned.own(new LineBasicMaterial({ color: 0x2c3036 }));
  readonly glowMaterial = this.#owned.own(
    new MeshBasicMaterial({
      vertexColors: true,
      transparent: true,
      opacity: 0.6,
      blending: AdditiveBlending,
      depthWrite: false,
      side: DoubleSide,
    }),
  );

  /** `region`: the theme whose colours houses have. */
  constructor(
    readonly site: Pick<BuildSite, "models" | "preset"> & Partial<Pick<BuildSite, "photos" | "lampGlow">>,
    private readonly region?: ThemeId,
  ) {
    const { models, photos, lampGlow } = site;
    super(models);
    applyPhotoTextures(this.material, photos);
    applyPhotoTextures(this.#manyMaterial, photos);
    applyGroundPhotos(this.decalMaterial, photos);
    shadeAsGround(this.decalMaterial, undefined);
    keepThinThings(this.#manyMaterial, undefined);
    if (lampGlow) for (const material of [this.material, this.#manyMaterial]) lightPanes(material, { lampGlow });
  }

  /** A model's shape in the size in which it is placed, without what one sees through. */
  geometry(name: string): BufferGeometry | undefined {
    if (this.#geometries.has(name)) return this.#geometries.get(name);
    const model = this.model(name);
    // Not remembered as missing: its file may still be on its way.
    if (!model) return undefined;
    const made = this.size(name) && this.#shape(name, { ...model, parts: solidParts(model) });
    this.#geometries.set(name, made);
    return made;
  }

  /**
   * Makes one mesh for `count` things of a shape, which the caller has to own. Far away they swell a little, so that
   * thin parts don't vanish.
   */
  many(shape: BufferGeometry, count: number): InstancedMesh {
    const mesh = new InstancedMesh(
      shape.hasAttribute("aSwell") ? shape : swellTogether(shape),
      this.#manyMaterial,
      count,
    );
    mesh.customDepthMaterial = this.#manyShadow;
    return mesh;
  }

  clear(name: string): { geometry: BufferGeometry; kind: ClearKind } | undefined {
    const model = this.model(name);
    if (!Object.hasOwn(clearPartRules, name) || !model) return undefined;
    if (!this.#clears.has(name)) {
      const solid = solidParts(model);
      const parts = model.parts.filter((part) => !solid.includes(part));
      this.#clears.set(
        name,
        parts.length > 0
          ? { geometry: this.#shape(name, { ...model, parts }), kind: clearPartRules[name].kind }
          : undefined,
      );
    }
    return this.#clears.get(name);
  }

  /**
   * Makes an invisible group, so that its shaders are compiled with the world's: no frame waits when the first glass
   * pane or the first herd comes along.
   */
  samples(): Group {
    const group = new Group();
    group.name = "decor-sample";
    group.visible = false;
    const box = this.#owned.own(new BoxGeometry().toNonIndexed());
    box.setAttribute("color", new BufferAttribute(new Float32Array(3 * box.attributes.position.count), 3));
    box.setAttribute("aSurf", new BufferAttribute(new Uint8Array(box.attributes.position.count), 1));
    const many = this.#owned.own(this.many(box, 1));
    many.setMatrixAt(0, new Matrix4());
    const decal = this.#owned.own(box.clone());
    decal.setAttribute("color", new BufferAttribute(new Float32Array(4 * box.attributes.position.count), 4));
    group.add(many, new Mesh(decal, this.decalMaterial));
    group.add(
      ...[this.material, this.clearMaterials.glass, this.clearMaterials.foil, this.glowMaterial].map(
        (material) => new Mesh(box, material),
      ),
    );
    for (const mesh of group.children) mesh.receiveShadow = true;
    // Wires have no normals: with them, the sample would have another shader.
    return group.add(new LineSegments(this.#owned.own(box.clone().deleteAttribute("normal")), this.wireMaterial));
  }

  dispose(): void {
    this.#owned.dispose();
  }

  #shape(name: string, model: WorldModel): BufferGeometry {
    const base = baseModelName(name);
    const variant = Number(name.slice(base.length + 1));
    const tint =
      variant > 0
        ? personColorApplier(
            base === propModels.market.name ? stallColours[variant] : personColors(base.replace(/_low$/, ""), variant),
          )
        : this.region && regionTint(this.region, base);
    const snow = this.region && snowOnThings(this.region, base);
    const shape = this.#owned.own(
      modelGeometry(snow && !preferLowModels(this.site.preset) ? withSnowyRoofs(model, snow) : model, {
        height: this.heightOf(name),
        tint,
        snow,
        isSheltered: (part) => isSheltered(base, part.name),
        leaf: () => false,
        isLit: litPanesOf(base),
      }),
    );
    // Only plants need these attributes.
    return shape.deleteAttribute("aWind").deleteAttribute("aLeaf");
  }

  #standard(more: MeshStandardMaterialParameters): MeshStandardMaterial {
    return this.#owned.own(new MeshStandardMaterial({ vertexColors: true, metalness: 0, ...more }));
  }
}

/** All but the parts that one sees through; all parts where nothing else would be left. */
function solidParts({ name, parts }: WorldModel): readonly ModelPart[] {
  const rule = Object.hasOwn(clearPartRules, name) ? clearPartRules[name] : undefined;
  const solid = rule ? parts.filter((part) => !rule.part.test(part.name)) : parts;
  return solid.length > 0 ? solid : parts;
}
