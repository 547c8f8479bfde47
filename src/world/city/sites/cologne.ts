import type { WorldLayout } from "../../records";

/** Whether a world is Cologne. Some of its sights have fixed coordinates, which mean nothing in other worlds. */
export const isCologne = ({ def }: Pick<WorldLayout, "def">): boolean =>
  def.id === "domrunde" && def.city !== undefined;
