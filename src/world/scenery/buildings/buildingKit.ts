import { BoxGeometry, BufferAttribute, Color, Group, Mesh, MeshStandardMaterial } from "three";
import { Disposer } from "../../../core/disposer";
import type { BuildSite } from "../../landscape/buildSite";

const paneColour = 0x1C2733;
/** At night our tone mapping takes colour away, as eyes do: warm light has to be stronger than it looks. */
const lampColour = new Color(1, 0.46, 0.07);
const paneGlow = 0.9;

/** The materials of all houses that the program builds itself. */
export class BuildingKit {
  readonly #owned = new Disposer();
  readonly walls: MeshStandardMaterial;
  readonly roofs: MeshStandardMaterial;
  readonly trim: MeshStandardMaterial;
  readonly panes = this.#pane();
  readonly litPanes = this.#pane();

  constructor({ textures: { plaster, roof } }: Pick<BuildSite, "textures">) {
    const own = (material: MeshStandardMaterial) => this.#owned.own(material);
    this.walls = own(new MeshStandardMaterial({ map: plaster, vertexColors: true, roughness: 0.92 }));
    this.roofs = own(new MeshStandardMaterial({ map: roof, vertexColors: true, roughness: 0.75 }));
    this.trim = own(new MeshStandardMaterial({ vertexColors: true, roughness: 0.7 }));
    this.litPanes.emissive = lampColour;
    this.setGlow(0);
  }

  /** 0 to 1, as street lamps. */
  setGlow(glow: number): void { this.litPanes.emissiveIntensity = paneGlow * glow; }

  /** Nobody sees them, but their shaders are compiled with the world's, before the first village comes into view. */
  samples(): Group {
    const group = new Group();
    group.name = "buildings-sample";
    group.visible = false;
    const box = this.#owned.own(new BoxGeometry());
    box.setAttribute("color", new BufferAttribute(new Float32Array(3 * box.attributes.position.count), 3));
    for (const material of [this.walls, this.roofs, this.trim, this.panes, this.litPanes]) group.add(Object.assign(new Mesh(box, material), { receiveShadow: true }));
    return group;
  }

  dispose(): void { this.#owned.dispose(); }

  #pane(): MeshStandardMaterial {
    return this.#owned.own(new MeshStandardMaterial({ color: paneColour, roughness: 0.08, metalness: 0.4, envMapIntensity: 1.6 }));
  }
}
