import {
  Bone,
  BoxGeometry,
  BufferAttribute,
  type BufferGeometry,
  DetachedBindMode,
  type InstancedMesh,
  Matrix4,
  MeshStandardMaterial,
  Skeleton,
  SkinnedMesh,
} from "three";
import { Disposer } from "../../../core/disposer";
import { type Steps, waiting } from "../../../core/steps";
import { settleWithin } from "../../../core/settleWithin";
import { animalHabitat, hasClips } from "../catalog/animalTraits";
import { lookupCatalogEntry } from "../catalog/sceneryCatalog";
import type { DecorKit } from "../decor/decorKit";
import type { PlacedAnimal } from "../placement/placed";
import type { HerdKit, StillForm } from "./herdKit";
import { cachedModel, type ModelTemplate } from "./modelTemplate";
import { posedGeometry } from "./posedGeometry";

const loadingMs = 5000;
/** Most of a herd has its head in the grass. */
const grazingShare = 0.65;

/** The animals of one world: shapes of those that stand still, and of those that move. */
export class HerdShapes implements HerdKit {
  readonly #owned = new Disposer();
  readonly actorMaterial = this.#owned.own(
    new MeshStandardMaterial({ vertexColors: true, roughness: 0.82, metalness: 0 }),
  );
  readonly #templates = new Map<string, ModelTemplate>();
  readonly #grazing = new Map<string, StillForm | undefined>();

  constructor(
    private readonly kit: DecorKit,
    private readonly isLow: () => boolean,
  ) {}

  /** Loads whatever moves, so that no ride waits for it. */
  *prepare(): Steps {
    if (this.isLow()) return;
    const names = [...this.kit.models.keys()].filter((name) => hasClips(name) && animalHabitat(name) !== "Himmel");
    let isDone = false;
    void settleWithin(Promise.all(names.map((name) => this.template(name))), loadingMs).finally(() => {
      isDone = true;
    });
    while (!isDone) yield waiting;
  }

  /** Makes an invisible mesh, so that the shaders of moving animals are compiled with the world's. */
  sample(): SkinnedMesh {
    const box = this.#owned.own(new BoxGeometry().toNonIndexed());
    const { count } = box.attributes.position;
    box.setAttribute("color", new BufferAttribute(new Float32Array(3 * count), 3));
    box.setAttribute("skinIndex", new BufferAttribute(new Uint16Array(4 * count), 4));
    box.setAttribute("skinWeight", new BufferAttribute(new Float32Array(4 * count), 4));
    const mesh = new SkinnedMesh(box, this.actorMaterial);
    mesh.bindMode = DetachedBindMode;
    mesh.bind(this.#owned.own(new Skeleton([new Bone()])), new Matrix4());
    mesh.receiveShadow = true;
    return mesh;
  }

  async template(name: string): Promise<ModelTemplate | undefined> {
    const template = await cachedModel(name);
    if (template && !this.#templates.has(name)) {
      this.#templates.set(name, template);
      // It stays in memory for the next ride, but not on the graphics card of this one.
      this.#owned.own(template.geometry);
    }
    return template;
  }

  many(geometry: BufferGeometry, count: number): InstancedMesh {
    return this.kit.many(geometry, count);
  }

  stillForm({ name, swims }: PlacedAnimal, draw: number): StillForm | undefined {
    const grazing = swims || this.isLow() || draw >= grazingShare ? undefined : this.#grazingForm(name);
    const geometry = grazing?.geometry ?? this.#lightForm(name) ?? this.kit.geometry(name);
    return geometry && { geometry, clip: grazing?.clip };
  }

  dispose(): void {
    this.#owned.dispose();
  }

  #lightForm(name: string): BufferGeometry | undefined {
    const { lowName } = (this.isLow() && lookupCatalogEntry(name)) || {};
    return lowName ? this.kit.geometry(lowName) : undefined;
  }

  #grazingForm(name: string): StillForm | undefined {
    const template = this.#templates.get(name);
    if (!template || this.#grazing.has(name)) return this.#grazing.get(name);
    const eating = template.rig.motions.find((motion) => motion.name === "Eat");
    const scale = (this.kit.heightOf(name) ?? template.size.y) / template.size.y;
    const form = eating && {
      geometry: this.#owned.own(posedGeometry(template, eating.poses).scale(scale, scale, scale)),
      clip: eating.name,
    };
    this.#grazing.set(name, form);
    return form;
  }
}
