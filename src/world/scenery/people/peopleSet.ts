import { Box3, type Material, Sphere, type Vector3 } from "three";
import type { Steps } from "../../../core/steps";
import type { BuildSite } from "../../landscape/buildSite";
import type { ThemeId } from "../../records";
import type { BakedStyles } from "../../riders/crowd/bake/bakedStyles";
import { createCrowd } from "../../riders/crowd/createCrowd";
import { peopleBudget } from "../../riders/crowd/peopleBudget";
import type { CrowdMember, CrowdQuality, CrowdScene, CrowdState } from "../../riders/crowd/records";
import { pedestrianScene } from "../../riders/crowd/scenes";
import { hash3 } from "../../space/random";
import type { EggSink } from "../decor/eggSink";
import type { ModelShelf } from "../placement/modelShelf";
import type { PlacedPerson } from "../placement/placed";
import { type PedestrianLook, personLook } from "./personColors";
import { clothesOf, movingForm, movingLook } from "./spectatorLook";
import { StillPeople, type StillPerson } from "./stillPeople";
import { type Appearance, unlikeOthers } from "./unlikeOthers";
import { Walker, type WalkPath } from "./walkPath";

type Sink = Pick<EggSink, "group" | "animators" | "owned">;
type PeopleKit = ModelShelf & { material: Material; site: Pick<BuildSite, "preset"> };

/** Somebody who has two forms: one that moves, and a still one for when there are too many to move. */
interface Cheering {
  member: CrowdMember;
  still: StillPeople;
  at: number;
}

interface Dressed extends StillPerson {
  member: CrowdMember | undefined;
}

/** Metres beyond which people aren't drawn, as they would be a few pixels tall. */
const seenM = 300;
/** People further apart than this are drawn in separate groups. */
const togetherM = 150;
/** Added to somebody's key to find them other clothes. */
const nextKey = 7919;
const longestStepS = 0.1;

/** Who stands and walks beside one section. */
export class PeopleSet {
  readonly #scene: CrowdScene;
  readonly #standing: PlacedPerson[] = [];
  /** Looks of everybody who is dressed already. */
  readonly #seen: Appearance[] = [];
  readonly #walks: { path: WalkPath; speedMs: number; key: number }[] = [];

  constructor(theme: ThemeId, isCity = false) {
    this.#scene = pedestrianScene(theme, isCity);
  }

  stand(person: PlacedPerson): void {
    this.#standing.push(person);
  }

  /** `key` decides where they begin and what they wear. */
  walk(path: WalkPath, speedMs: number, key: number): void {
    if (path.points.length >= 6) this.#walks.push({ path, speedMs, key });
  }

  /** Makes meshes of all people. Outside of a page nobody moves, unless figures come along in `styles`. */
  *build(sink: Sink, kit: PeopleKit, quality: CrowdQuality, styles?: BakedStyles): Steps {
    const cheering: Cheering[] = [];
    for (const people of groupsOf(this.#standing)) cheering.push(...(yield* this.#buildStanding(people, sink, kit)));
    if (styles || typeof document !== "undefined") this.#buildCrowd(cheering, sink, quality, styles);
  }

  *#buildStanding(people: readonly PlacedPerson[], sink: Sink, kit: PeopleKit): Steps<Cheering[]> {
    const {
      group: { position: origin },
      animators,
    } = sink;
    const { tier } = kit.site.preset;
    const castsShadows = tier === "high" || tier === "ultra";
    const dressed: Dressed[] = [];
    for (const person of people) {
      dressed.push(this.#dress(person, origin));
      yield;
    }
    const still = yield* StillPeople.build(dressed, kit, sink, castsShadows);
    if (!still) return [];
    const reach = reachOf(people.map(({ x, y, z }) => [x, y, z]));
    animators.push(() => {
      still.isVisible = isSeen(reach);
      still.see();
    });
    return dressed.flatMap(({ member }, at) => (member ? [{ member, still, at }] : []));
  }

  #dress(person: PlacedPerson, origin: Vector3): Dressed {
    const { x, z } = person;
    const look = unlikeOthers(this.#seen, (attempt) => {
      const who = { ...person, key: person.key + nextKey * attempt };
      const member = who.clip && movingForm(who, who.clip, this.#scene, origin);
      const colours = clothesOf(who, member, this.#scene);
      return {
        x,
        z,
        ...(member ? movingLook(member) : { figure: who.name, top: colours.top }),
        who: { ...who, colours, member },
      };
    });
    this.#seen.push(look);
    return look.who;
  }

  #dressWalker({ x, y, z, dirRad, speed }: CrowdState, key: number, origin: Vector3): CrowdMember {
    const look = unlikeOthers(this.#seen, (attempt) => {
      const member = { x, y, z, dirRad, speed, scene: this.#scene, ...walkingForm(key + nextKey * attempt) };
      return { x: x + origin.x, z: z + origin.z, ...movingLook(member), member };
    });
    this.#seen.push(look);
    return look.member;
  }

  #buildCrowd(
    cheering: readonly Cheering[],
    { group, group: { position: origin }, animators, owned }: Sink,
    quality: CrowdQuality,
    styles: BakedStyles | undefined,
  ): void {
    const walkers = this.#walks.map(({ path, speedMs, key }) => new Walker(path, speedMs, key, origin));
    const members = [
      ...walkers.map(({ state }, i) => this.#dressWalker(state, this.#walks[i].key, origin)),
      ...cheering.map(({ member }) => member),
    ];
    if (members.length === 0) return;
    // `standing` gives everybody a soft shade around their feet. Their shadows often lie behind them, and they would
    // seem to float.
    const crowd = owned.own(
      createCrowd(group, members, quality, { pool: true, standing: [], ...(styles && { styles }) }),
    );
    crowd.object.matrixAutoUpdate = false;
    const states = walkers.map(({ state }) => state);
    const reach = reachOf([
      ...this.#walks.map(({ path: { points } }) => points),
      ...this.#standing.flatMap(({ clip, x, y, z }) => (clip ? [[x, y, z]] : [])),
    ]);
    const isMoving = new Uint8Array(cheering.length);
    let lastS: number | undefined;
    animators.push((timeS) => {
      const stepS = lastS === undefined ? 0 : Math.min(longestStepS, Math.max(0, timeS - lastS));
      lastS = timeS;
      crowd.object.visible = isSeen(reach);
      if (!crowd.object.visible) return;
      for (let i = 0; i < walkers.length; i++) walkers[i].advance(stepS);
      crowd.update(stepS, states);
      for (let i = 0; i < cheering.length; i++) {
        const isDrawn = crowd.isDrawn(walkers.length + i);
        if (isDrawn === (isMoving[i] === 1)) continue;
        isMoving[i] = isDrawn ? 1 : 0;
        cheering[i].still.show(cheering[i].at, !isDrawn);
      }
    });
  }
}

function walkingForm(key: number): Pick<CrowdMember, "phase" | "coat" | keyof PedestrianLook> {
  return { phase: hash3(key, 9, 921), coat: hash3(key, 11, 923) < 0.5, ...personLook(key) };
}

function groupsOf(people: readonly PlacedPerson[]): PlacedPerson[][] {
  const groups: PlacedPerson[][] = [];
  for (const person of people) {
    const near = groups.find(([first]) => Math.hypot(first.x - person.x, first.z - person.z) < togetherM);
    if (near) near.push(person);
    else groups.push([person]);
  }
  return groups;
}

/** Returns a sphere around lists of places, which are three numbers each. */
function reachOf(places: readonly ArrayLike<number>[]): Sphere {
  const box = new Box3();
  for (const numbers of places) box.union(new Box3().setFromArray(numbers));
  return box.getBoundingSphere(new Sphere());
}

function isSeen({ center: { x, z }, radius }: Sphere): boolean {
  const { value: eye } = peopleBudget.eye;
  return (eye.x - x) ** 2 + (eye.z - z) ** 2 < (seenM + radius) ** 2;
}
