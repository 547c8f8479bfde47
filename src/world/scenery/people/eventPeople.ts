import type { ThemeId } from "../../records";
import { people } from "../catalog/people";
import { isInTheme } from "../catalog/themeCatalog";
import { personRoles, type Role } from "./personRoles";

interface PeopleMix {
  /** Number of people in the first row, on 10 m of one side. */
  per10M: number;
  rows: number;
  mix: readonly (readonly [role: Role, weight: number])[];
}

/** Who stands where riders are cheered on. */
export const peopleMixes: Readonly<Record<"finish" | "sprint", PeopleMix>> = {
  finish: {
    per10M: 9,
    rows: 3,
    mix: [
      ["spectator", 6],
      ["flag", 3],
      ["child", 1.5],
      ["photographer", 0.6],
    ],
  },
  sprint: {
    per10M: 5,
    rows: 2,
    mix: [
      ["spectator", 6],
      ["flag", 2.5],
      ["child", 1],
    ],
  },
};

const besideRaces: readonly Role[] = ["spectator", "flag", "child", "photographer", "marshal"];

/**
 * Models of people who sit in a grandstand, the same as at a café. From the road, nobody sees more than their light
 * form.
 */
export const seatedModels = people.flatMap(({ name, lowName }) =>
  lowName && personRoles[name].role === "cafe" && personRoles[name].kind !== "prop" ? [{ name, lowName }] : [],
);

/** Names of the models of all who may be beside a race. Weak machines only need the light forms. */
export function peopleModelNames(theme: ThemeId, isLow: boolean): string[] {
  const standing = people
    .filter((entry) => besideRaces.includes(personRoles[entry.name].role) && isInTheme(entry, theme))
    .flatMap(({ name, lowName }) => (lowName ? (isLow ? [lowName] : [name, lowName]) : [name]));
  return [...standing, ...seatedModels.map(({ lowName }) => lowName)];
}
