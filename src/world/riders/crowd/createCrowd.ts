import { Group, type Object3D, type Vector3 } from "three";
import { currentQuality } from "../../quality/preset";
import type { BakedStyle } from "./bake/bakeStyle";
import { bakedStyles } from "./bake/bakedStyles";
import type { BakeLevel } from "./bake/personMesh";
import { FootShades, type StandingShade } from "./footShades";
import { peopleOnCard } from "./onCard";
import { fullFormM, parkedBelowM, peopleBudget } from "./peopleBudget";
import { Person } from "./person";
import type { CrowdMember, CrowdQuality, CrowdState, PedestrianCrowd } from "./records";
import { type CrowdDetail, StyleMesh } from "./styleMesh";

const details: Readonly<Record<CrowdQuality, Pick<CrowdDetail, "simpleM" | "isTwoSided" | "nearFigures">>> = {
  low: { isTwoSided: false, nearFigures: 0 },
  medium: { isTwoSided: true, nearFigures: 0 },
  high: { simpleM: 25, isTwoSided: true, nearFigures: 6 },
};

interface CrowdOptions {
  pool?: boolean | "own";
  styles?: typeof bakedStyles;
  /**
   * Things that stand among the people and get soft shades around their foot. With such a list, all people have shades
   * as well; without it, only those who cast no shadows.
   */
  standing?: readonly StandingShade[];
}

/**
 * Creates people beside the road, all of one style drawn together. With `pool`, all such crowds together show only the
 * people nearest the camera, as many as the machine can draw. With "own", a crowd shows everybody whom its owner hasn't
 * parked.
 */
export function createCrowd(
  parent: Object3D,
  members: readonly CrowdMember[],
  quality: CrowdQuality,
  { pool = false, styles = bakedStyles, standing }: CrowdOptions = {},
): PedestrianCrowd {
  return new Crowd(parent, members, quality, pool, styles, standing);
}

/** Chooses the forms that people of such a crowd are baked in. */
export const formsFor = (quality: CrowdQuality): BakeLevel =>
  currentQuality().tier === "low" || quality === "low" ? "low" : "both";

class Crowd implements PedestrianCrowd {
  readonly object = Object.assign(new Group(), { name: "passanten" });
  readonly people: readonly Person[];
  readonly ready: Promise<void>;
  readonly #meshes: StyleMesh[] = [];
  #shades: FootShades | undefined;
  readonly #release = peopleOnCard.use();
  readonly #leave: (() => void) | undefined;
  #isGone = false;

  constructor(
    parent: Object3D,
    members: readonly CrowdMember[],
    quality: CrowdQuality,
    private readonly pool: boolean | "own",
    private readonly baked: typeof bakedStyles,
    private readonly standing?: readonly StandingShade[],
  ) {
    parent.add(this.object);
    this.people = members.map((member) => new Person(member, !pool));
    if (pool === true) this.#leave = peopleBudget.join(this);
    const { tier } = currentQuality();
    const level = tier === "low" ? "low" : quality;
    this.ready = this.#build(
      {
        ...(level === "medium" && { simpleM: fullFormM() }),
        ...details[level],
        isPooled: pool !== false,
        castsShadows: tier === "high" || tier === "ultra",
      },
      formsFor(quality),
    );
  }

  update(elapsedS: number, states?: readonly CrowdState[], camera?: Vector3): void {
    if (this.#isGone) return;
    const { people } = this;
    if (states) for (let i = 0; i < Math.min(people.length, states.length); i++) people[i].follow(states[i]);
    if (this.pool === "own") for (const person of people) person.isShown = person.y >= parkedBelowM;
    else if (this.pool) peopleBudget.apply(currentQuality().pedestrians);
    for (const mesh of this.#meshes) mesh.update(elapsedS, camera);
    this.#shades?.update();
  }

  isDrawn(member: number): boolean {
    return this.people[member].slot >= 0;
  }

  dispose(): void {
    if (this.#isGone) return;
    this.#isGone = true;
    this.#leave?.();
    for (const mesh of this.#meshes) mesh.dispose();
    this.#shades?.dispose();
    this.object.removeFromParent();
    this.#release();
  }

  async #build(detail: CrowdDetail, level: BakeLevel): Promise<void> {
    const styles = [...new Set(this.people.map(({ style }) => style))];
    const baked = await Promise.all(styles.map((style) => this.baked.get(style, level)));
    if (this.#isGone) return;
    for (const style of baked)
      if (style) this.#meshes.push(new StyleMesh(style, this.#peopleOf(style), this.object, detail));
    if ((!detail.castsShadows || this.standing) && this.#meshes.length > 0)
      this.#shades = new FootShades(this.people, this.object, this.standing, detail.castsShadows);
    this.update(0);
  }

  #peopleOf({ style }: BakedStyle): Person[] {
    return this.people.filter((person) => person.style === style);
  }
}
