import { PMREMGenerator, type Scene, type WebGLRenderer, type WebGLRenderTarget } from "three";

/** The light that a sky throws on everything in a scene. */
export class SceneEnvironment {
  #made: WebGLRenderTarget | undefined;

  constructor(private readonly scene: Scene) {}

  /** In place of the one before. */
  renew(renderer: WebGLRenderer, make: (generator: PMREMGenerator) => WebGLRenderTarget): void {
    const generator = new PMREMGenerator(renderer);
    try {
      const made = make(generator);
      this.#made?.dispose();
      this.#made = made;
      this.scene.environment = made.texture;
    } finally {
      generator.dispose();
    }
  }

  dispose(): void {
    if (this.scene.environment === this.#made?.texture) this.scene.environment = null;
    this.#made?.dispose();
  }
}
