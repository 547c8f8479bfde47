import type { PlacedPerson } from "../placement/placed";
import { clothesCut, cuts } from "../../riders/crowd/clothesCut";
import { dressed, pickPedestrianStyle, sunlitSkin, tintFor, type Tints, woolFor } from "../../riders/crowd/memberLook";
import type { ClipName, CrowdMember, CrowdScene } from "../../riders/crowd/records";
import { pedestrianStyles, tintSlots } from "../../riders/crowd/styles";
import { hash3 } from "../../space/random";
import { pickSeeded } from "../placement/draws";
import { type PersonColorMap, personColors, personLook } from "./personColors";
import { greyHairs } from "./personPalettes";
import { personRoles } from "./personRoles";
import type { Appearance } from "./unlikeOthers";

/** A number from 0 to 1 that decides how somebody's clothes are cut, the same for their still and moving form. */
const phaseOf = (key: number): number => hash3(key, 7, 913);

/** The moving form of somebody who stands there, with its place counted from the origin. */
export function movingForm(
  { name, x, y, z, yaw, scale, key }: PlacedPerson,
  clip: ClipName,
  scene: CrowdScene,
  origin: { x: number; y: number; z: number },
): CrowdMember {
  const alike = pedestrianStyles.filter(
    ({ kind, scenes }) => kind === personRoles[name].kind && scenes.includes(scene),
  );
  return {
    x: x - origin.x,
    y: y - origin.y,
    z: z - origin.z,
    dirRad: yaw,
    speed: 0,
    clip,
    phase: phaseOf(key),
    scale,
    scene,
    style: pickSeeded(alike, key, 13, 925)?.id,
    ...personLook(key),
  };
}

/** Colours of somebody's still form. Whoever also moves wears the same while they do. */
export function clothesOf(person: PlacedPerson, moving: CrowdMember | undefined, scene: CrowdScene): PersonColorMap {
  const style = pedestrianStyles.find(({ id }) => id === (moving?.style ?? "man_sleeves"))!;
  const colours = coloursOf(person, moving);
  const cut = clothesCut(style, { scene, phase: phaseOf(person.key) });
  return {
    // Where it is cold, legs below a skirt are in tights.
    ...colours,
    ...(scene !== "cold" && { legwear: colours.skin }),
    ...((cut & cuts.hat) !== 0 && colours.top !== undefined && { wool: woolFor(colours.top) }),
    ...((cut & cuts.shortSleeves) !== 0 && { sleeves: colours.skin }),
    ...((cut & cuts.shorts) !== 0 && { shins: colours.skin }),
  };
}

/** What one sees from afar of somebody who moves: their figure, and the colour of their top. */
export function movingLook(member: CrowdMember): Pick<Appearance, "figure" | "top"> {
  const worn = dressed(member);
  const style = pickPedestrianStyle(worn);
  return { figure: style.id, top: topOf(tintFor(style, worn)) };
}

const topOf = (tints: Tints): number | undefined => tints[tintSlots.coat] ?? tints[tintSlots.top];

function coloursOf({ name, key }: PlacedPerson, moving: CrowdMember | undefined): PersonColorMap {
  const own = personColors(name, 1 + (key % 997));
  if (!moving) return { ...own, ...(own.skin !== undefined && { skin: sunlitSkin(own.skin) }) };
  const style = pedestrianStyles.find(({ id }) => id === moving.style);
  if (!style) return own;
  const tints = tintFor(style, dressed(moving));
  return {
    ...own,
    top: topOf(tints) ?? own.top,
    bottom: tints[tintSlots.bottom] ?? own.bottom,
    skin: tints[tintSlots.skin] ?? own.skin,
    // Only old people keep the hair colour of their model, which is grey.
    hair: tints[tintSlots.hair] ?? greyHairs[2],
  };
}
