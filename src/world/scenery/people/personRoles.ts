import { pickByWeight } from "../../../core/random";
import { isInTheme } from "../catalog/themeCatalog";
import { people } from "../catalog/people";
import type { ThemeId } from "../../records";

export type Role = "spectator" | "flag" | "walker" | "jogger" | "dog" | "child" | "cafe" | "marshal" | "photographer";

export interface PersonRole {
  role: Role;
  /** A prop is a thing that belongs to people, such as their table. */
  kind: "f" | "m" | "child" | "prop";
  /** Animations in the model's file. */
  clips: readonly ("Idle" | "Walk" | "Run")[];
  /** Most triangles that the model's light form may have. */
  lowTriangles: number;
}

const row = (role: Role, kind: PersonRole["kind"], clips: PersonRole["clips"], lowTriangles: number): PersonRole => ({
  role,
  kind,
  clips,
  lowTriangles,
});

/** What each people model is for, by its name. */
export const personRoles: Readonly<Record<string, PersonRole>> = {
  pp_fan_clap_f: row("spectator", "f", ["Idle"], 217),
  pp_fan_clap_m: row("spectator", "m", ["Idle"], 209),
  pp_fan_wave_f: row("spectator", "f", ["Idle"], 250),
  pp_fan_wave_m: row("spectator", "m", ["Idle"], 219),
  pp_fan_flag_f: row("flag", "f", ["Idle"], 235),
  pp_fan_flag_m: row("flag", "m", ["Idle"], 247),
  pp_fan_cheer_m: row("spectator", "m", ["Idle"], 221),
  pp_fan_stand_f: row("spectator", "f", [], 294),
  pp_walker_f: row("walker", "f", ["Walk", "Idle"], 239),
  pp_walker_m: row("walker", "m", ["Walk", "Idle"], 221),
  pp_walker_senior: row("walker", "m", ["Walk", "Idle"], 261),
  pp_jogger_f: row("jogger", "f", ["Run"], 227),
  pp_jogger_m: row("jogger", "m", ["Run"], 209),
  pp_dogwalker_f: row("dog", "f", ["Walk", "Idle"], 287),
  pp_dogwalker_m: row("dog", "m", ["Walk", "Idle"], 297),
  pp_child_wave: row("child", "child", ["Idle"], 246),
  pp_child_cheer: row("child", "child", ["Idle"], 239),
  pp_cafe_guest_f: row("cafe", "f", ["Idle"], 271),
  pp_cafe_guest_m: row("cafe", "m", ["Idle"], 245),
  pp_cafe_table: row("cafe", "prop", [], 72),
  pp_marshal_flag: row("marshal", "m", ["Idle"], 279),
  pp_marshal_sign: row("marshal", "f", ["Idle"], 295),
  pp_photographer: row("photographer", "m", [], 251),
  pp_photographer_kneel: row("photographer", "f", [], 247),
};

/** Names of a role's models, in the catalog's order. Without a theme, those of all themes. */
export function roleModelNames(role: Role, theme?: ThemeId): string[] {
  return people
    .filter((entry) => personRoles[entry.name].role === role && (!theme || isInTheme(entry, theme)))
    .map(({ name }) => name);
}

export function pickWeightedRole(random: () => number, mix: readonly (readonly [role: Role, weight: number])[]): Role {
  return pickByWeight(mix, ([, weight]) => weight, random)![0];
}
