import {
  MeshDepthMaterial,
  WebGLRenderTarget,
  HalfFloatType,
  BackSide,
  DoubleSide,
  FrontSide,
  Texture,
  CubeTexture,
  DataArrayTexture,
  Data3DTexture,
  CanvasTexture,
  VideoTexture,
  type Camera,
  type Light,
  type Material,
  type Mesh,
  type Object3D,
  type Scene,
  type Side,
  type WebGLRenderer,
} from "three";
import { inSlices } from "../../core/inSlices";
import { settleWithin } from "../../core/settleWithin";
import type { Steps } from "../../core/steps";
import { handfuls, materialsOf } from "./handfuls";

const stragglerMs = 250;
const sliceMs = 4;
const patienceMs = 12_000;
const waitingLayer = 31;
const idleMs = 100;

/** The next moment in which the page has nothing to do, or 100 ms later at the latest. */
function idle(): Promise<void> {
  return new Promise((resolve) => {
    if (typeof requestIdleCallback === "function") requestIdleCallback(() => resolve(), { timeout: idleMs });
    else setTimeout(resolve, 0);
  });
}

const isLight = (object: Object3D) => (object as Partial<Light>).isLight === true;
const isMesh = (object: Object3D): object is Mesh => (object as Partial<Mesh>).isMesh === true;

function texturesOf(root: Object3D): Set<Texture> {
  const textures = new Set<Texture>();
  root.traverse((object) => {
    for (const material of materialsOf(object)) {
      for (const value of Object.values(material)) if (value instanceof Texture) textures.add(value);
      const { uniforms } = material as { uniforms?: Record<string, { value: unknown }> };
      for (const uniform of Object.values(uniforms ?? {}))
        if (uniform?.value instanceof Texture) textures.add(uniform.value);
    }
  });
  return textures;
}

/** Shows nothing before its shaders and textures are ready, so that no frame of a ride waits for the graphics card. */
export class ShaderWarmer {
  /** Settles when everything that stands at the start can cast shadows. Never rejects. */
  readonly bereit: Promise<void>;
  readonly #watched = new WeakSet<Object3D>();
  /** Each texture with a function that forgets it. */
  readonly #textures = new Map<Texture, () => void>();
  readonly #uploading = new WeakSet<Texture>();
  readonly #depth = new WeakMap<Material, MeshDepthMaterial>();
  readonly #shadowsDone = new Set<string>();
  /** How many warm-ups an object waits for, and the layers that it returns to. */
  readonly #waiting = new WeakMap<Object3D, { count: number; mask: number }>();
  readonly #target = new WebGLRenderTarget(1, 1, { type: HalfFloatType });
  #shadowsStarted: boolean;
  #timer: ReturnType<typeof setTimeout>;
  #off = false;
  /** Number of objects that are hidden, with all below them, until they can be drawn. */
  #hidden = 0;

  /** `withPost`: whether the picture goes through effects, for which shaders differ. */
  constructor(
    private readonly renderer: WebGLRenderer,
    private readonly scene: Scene,
    private readonly camera: Camera,
    private readonly withPost: () => boolean,
  ) {
    this.#watch(scene);
    this.#remember(scene);
    this.#shadowsStarted = renderer.shadowMap.enabled;
    this.bereit = this.#compileAllShadows().catch(() => {});
    this.#timer = setTimeout(() => void this.#lookForStragglers(), stragglerMs);
  }

  /** Whether all that is in the scene can be seen. */
  get isDone(): boolean {
    return this.#hidden === 0;
  }

  /** Uploads the missing textures of all that lies below the root, one at a time, and returns how many it uploaded. */
  async texturenImLeerlauf(root: Object3D = this.scene): Promise<number> {
    let count = 0;
    for (const texture of texturesOf(root)) if (this.#isWanted(root) && (await this.#upload(texture))) count++;
    return count;
  }

  dispose(): void {
    this.#off = true;
    clearTimeout(this.#timer);
    // Textures that later rides use, too, would hold on to this ride's world.
    for (const forget of this.#textures.values()) forget();
    this.#target.dispose();
  }

  /** Whether something is still in the scene. Nobody frees what is prepared for something that has left. */
  #isWanted(root: Object3D): boolean {
    let isThere = root === this.scene;
    root.traverseAncestors((object) => {
      isThere ||= object === this.scene;
    });
    return isThere && !this.#off;
  }

  #watch(root: Object3D): void {
    root.traverse((object) => {
      if (this.#watched.has(object) || isMesh(object) || isLight(object)) return;
      this.#watched.add(object);
      object.addEventListener("childadded", ({ child }) => this.#onChild(object, child));
    });
  }

  #remember(root: Object3D): void {
    for (const texture of texturesOf(root)) {
      if (this.#textures.has(texture)) continue;
      const forget = () => {
        texture.removeEventListener("dispose", forget);
        this.#textures.delete(texture);
        this.#uploading.delete(texture);
      };
      this.#textures.set(texture, forget);
      texture.addEventListener("dispose", forget);
    }
  }

  #onChild(parent: Object3D, child: Object3D): void {
    if (this.#off || isLight(child)) return;
    this.#watch(child);
    this.#remember(child);
    const isNew =
      parent === this.scene ||
      this.#hasNewMaterial(child) ||
      [...texturesOf(child)].some((texture) => this.#isOpen(texture));
    void (isNew ? this.#warm(child) : this.#compileShadows(child)).catch(() => {});
  }

  #hasNewMaterial(root: Object3D): boolean {
    let isNew = false;
    root.traverse((object) => {
      isNew ||= materialsOf(object).some(
        (material) => !(this.renderer.properties.get(material) as { currentProgram?: unknown }).currentProgram,
      );
    });
    return isNew;
  }

  #isOpen(texture: Texture): boolean {
    if (texture.version === 0 || this.#uploading.has(texture)) return false;
    if (
      [CubeTexture, Data3DTexture, DataArrayTexture, CanvasTexture, VideoTexture].some(
        (kind) => texture instanceof kind,
      )
    )
      return false;
    if ((this.renderer.properties.get(texture) as { __version?: number }).__version === texture.version) return false;
    const image = texture.image as { width?: number; complete?: boolean } | null | undefined;
    return image != null && image.complete !== false && image.width !== 0;
  }

  async #upload(texture: Texture): Promise<boolean> {
    if (!this.#isOpen(texture)) return false;
    this.#uploading.add(texture);
    let isFreed: boolean;
    try {
      const { image } = texture;
      if (typeof HTMLImageElement !== "undefined" && image instanceof HTMLImageElement) await image.decode();
      await idle();
    } catch {
      return false;
    } finally {
      isFreed = !this.#uploading.delete(texture);
    }
    if (isFreed || this.#off || !this.#isOpen(texture)) return false;
    this.renderer.initTexture(texture);
    return true;
  }

  /** Hides an object, with all below it, from the camera until it can be drawn at once, or 12 s have passed. */
  async #warm(root: Object3D): Promise<void> {
    const objects: Object3D[] = [];
    root.traverse((object) => objects.push(object));
    for (const object of objects) this.#hide(object);
    this.#hidden++;
    try {
      await settleWithin(Promise.all([this.#compileSpread(root), this.texturenImLeerlauf(root)]), patienceMs);
    } finally {
      for (const object of objects) this.#show(object);
      this.#hidden--;
    }
  }

  #hide(object: Object3D): void {
    const waiting = this.#waiting.get(object) ?? { count: 0, mask: object.layers.mask };
    waiting.count++;
    this.#waiting.set(object, waiting);
    object.layers.set(waitingLayer);
  }

  /** Shows an object again, once nothing waits for it any more. */
  #show(object: Object3D): void {
    const waiting = this.#waiting.get(object);
    if (!waiting || --waiting.count > 0) return;
    this.#waiting.delete(object);
    object.layers.mask = waiting.mask;
  }

  async #compileSpread(root: Object3D): Promise<void> {
    const objects: Object3D[] = [];
    root.traverse((object) => {
      if (materialsOf(object).length > 0) objects.push(object);
    });
    const compiling: Promise<unknown>[] = [];
    let startMs = performance.now();
    for (const object of objects) {
      if (performance.now() - startMs > sliceMs) {
        await idle();
        startMs = performance.now();
      }
      if (!this.#isWanted(root)) return;
      compiling.push(
        this.#withTarget(this.withPost() ? this.#target : null, () => this.#compileAlone(object)),
        this.#compileShadows(object),
      );
    }
    await Promise.all(compiling);
  }

  /** Prepares the shaders of an object without its children, which have their own turn. */
  #compileAlone(object: Object3D): Promise<unknown> {
    const { children } = object;
    object.children = [];
    try {
      return this.#compile(object);
    } finally {
      object.children = children;
    }
  }

  /** Prepares shaders. Never rejects: what the graphics card refuses now, it may still draw. */
  #compile(root: Object3D): Promise<unknown> {
    // The camera has to see all layers, since hidden objects wait on one of their own.
    const { mask } = this.camera.layers;
    this.camera.layers.enableAll();
    try {
      return this.renderer.compileAsync(root, this.camera, this.scene).catch(() => {});
    } finally {
      this.camera.layers.mask = mask;
    }
  }

  #withTarget<T>(target: WebGLRenderTarget | null, run: () => T): T {
    const before = this.renderer.getRenderTarget();
    this.renderer.setRenderTarget(target);
    try {
      return run();
    } finally {
      this.renderer.setRenderTarget(before);
    }
  }

  async #compileAllShadows(): Promise<void> {
    await Promise.all(await inSlices(this.#shadowSteps()));
  }

  *#shadowSteps(): Steps<Promise<void>[]> {
    const compiling: Promise<void>[] = [];
    for (const some of handfuls(this.scene)) {
      compiling.push(this.#compileShadows(some));
      yield;
    }
    return compiling;
  }

  /** Shadow maps draw everything with depth shaders, which no ordinary compilation prepares. */
  async #compileShadows(root: Object3D): Promise<void> {
    if (!this.renderer.shadowMap.enabled || this.#off) return;
    const keys = new Set<string>();
    const originals = new Map<Mesh, Mesh["material"]>();
    root.traverse((object) => {
      if (materialsOf(object).length === 0) return;
      const mesh = object as Mesh;
      originals.set(mesh, mesh.material);
      const own = isMesh(object)
        ? materialsOf(object)
            .map((material) => shadowKey(mesh, material))
            .filter((key) => !this.#shadowsDone.has(key))
        : [];
      own.forEach((key) => keys.add(key));
      if (own.length === 0) mesh.material = [];
      else mesh.material = mesh.customDepthMaterial ?? materialsOf(object).map((material) => this.#depthFor(material));
    });
    const { fog } = this.scene;
    let compiled: Promise<unknown> = Promise.resolve();
    try {
      this.scene.fog = null;
      if (keys.size > 0) compiled = this.#withTarget(this.#target, () => this.#compile(root));
    } finally {
      this.scene.fog = fog;
      for (const [mesh, material] of originals) mesh.material = material;
    }
    keys.forEach((key) => this.#shadowsDone.add(key));
    await compiled;
  }

  #depthFor(material: Material): MeshDepthMaterial {
    const known = this.#depth.get(material);
    if (known) return known;
    const {
      alphaMap,
      map,
      alphaTest,
      alphaToCoverage,
      wireframe,
      displacementMap,
      displacementScale,
      displacementBias,
    } = material as Material & Partial<MeshDepthMaterial>;
    const depth = Object.assign(new MeshDepthMaterial(), {
      visible: material.visible,
      wireframe: wireframe ?? false,
      side: material.shadowSide ?? oppositeSide[material.side],
      alphaMap: alphaMap ?? null,
      alphaTest: alphaToCoverage ? 0.5 : alphaTest,
      map: map ?? null,
      clipShadows: material.clipShadows,
      clippingPlanes: material.clippingPlanes,
      clipIntersection: material.clipIntersection,
      displacementMap: displacementMap ?? null,
      displacementScale: displacementScale ?? 1,
      displacementBias: displacementBias ?? 0,
    });
    this.#depth.set(material, depth);
    const free = () => {
      material.removeEventListener("dispose", free);
      depth.dispose();
    };
    material.addEventListener("dispose", free);
    return depth;
  }

  async #lookForStragglers(): Promise<void> {
    if (!this.#shadowsStarted && this.renderer.shadowMap.enabled) {
      this.#shadowsStarted = true;
      void this.#compileAllShadows().catch(() => {});
    }
    for (const texture of this.#textures.keys()) if (!this.#off) await this.#upload(texture).catch(() => false);
    if (!this.#off) this.#timer = setTimeout(() => void this.#lookForStragglers(), stragglerMs);
  }
}

const oppositeSide: Record<Side, Side> = { [FrontSide]: BackSide, [BackSide]: FrontSide, [DoubleSide]: DoubleSide };

function shadowKey(mesh: Mesh, { id, side, shadowSide }: Material): string {
  const flags = ["isSkinnedMesh", "isInstancedMesh", "isBatchedMesh"].map(
    (flag) => (mesh as unknown as Record<string, unknown>)[flag] === true,
  );
  return [
    id,
    side,
    shadowSide,
    ...flags,
    Object.keys(mesh.geometry.morphAttributes).length > 0,
    mesh.customDepthMaterial?.id,
  ].join("|");
}
