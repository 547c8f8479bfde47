import type { WorldLayout } from "../../records";

/** Some things have one place in the world, which means something only there. */
export const isCologne = ({ def }: Pick<WorldLayout, "def">): boolean =>
  def.id === "domrunde" && def.city !== undefined;
