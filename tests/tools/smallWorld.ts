import {
  BoxGeometry,
  Color,
  ConeGeometry,
  DataTexture,
  DirectionalLight,
  FogExp2,
  HemisphereLight,
  InstancedMesh,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  PerspectiveCamera,
  PlaneGeometry,
  Scene,
  ShaderMaterial,
  Sprite,
  SpriteMaterial,
} from "three";
import { Disposer } from "../../src/core/disposer";

/** A scene with everything that our worlds ask of a renderer, small enough for any test. */
export class SmallWorld {
  readonly scene = new Scene();
  readonly camera = new PerspectiveCamera(60, 1, 0.1, 100);
  readonly #owned = new Disposer();

  constructor() {
    const own = <T extends { dispose(): void }>(thing: T): T => this.#owned.own(thing);
    const texture = () => {
      const made = own(new DataTexture(new Uint8Array([128, 128, 255, 255])));
      made.needsUpdate = true;
      return made;
    };
    this.camera.position.set(0, 3, 12);
    this.scene.fog = new FogExp2(0x99aabb, 0.01);

    const ground = new Mesh(
      own(new PlaneGeometry(20, 20).rotateX(-Math.PI / 2)),
      own(new MeshStandardMaterial({ name: "ground", map: texture(), normalMap: texture() })),
    );
    ground.receiveShadow = true;

    const trees = own(
      new InstancedMesh(own(new ConeGeometry(0.5, 2, 8)), own(new MeshStandardMaterial({ color: 0x335522 })), 5),
    );
    for (let i = 0; i < trees.count; i++) {
      trees.setMatrixAt(i, new Matrix4().setPosition(i - 2, 1, 0));
      trees.setColorAt(i, new Color(0.5, 1, i / 5));
    }
    trees.castShadow = trees.receiveShadow = true;

    const sides = [own(new MeshBasicMaterial({ map: texture() })), own(new MeshStandardMaterial({ color: 0xaa3322 }))];
    const house = new Mesh(
      own(new BoxGeometry()),
      [0, 0, 1, 1, 0, 0].map((side) => sides[side]),
    );
    house.castShadow = true;

    const glow = new Mesh(
      house.geometry,
      own(
        new ShaderMaterial({
          uniforms: { tNoise: { value: texture() }, tUnread: { value: texture() } },
          defines: { BRIGHT: 1 },
          vertexShader: "void main() { gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0); }",
          fragmentShader: `
        uniform sampler2D tNoise;
        #ifndef BRIGHT
          uniform sampler2D tUnread;
        #endif
        void main() { gl_FragColor = texture2D(tNoise, gl_FragCoord.xy); }`,
        }),
      ),
    );

    for (const x of [-3, 3]) {
      const sun = own(new DirectionalLight(0xffffff, 1));
      sun.position.set(x, 5, 2);
      sun.castShadow = true;
      sun.shadow.mapSize.set(64, 64);
      this.scene.add(sun);
    }
    this.scene.add(
      ground,
      trees,
      house,
      glow,
      new Sprite(own(new SpriteMaterial({ map: texture() }))),
      new HemisphereLight(0xffffff, 0x334422),
    );
  }

  dispose(): void {
    this.#owned.dispose();
  }
}
