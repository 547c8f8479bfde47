/** Lets something move that an area built. What fails once stands still from then on, and all the others go on. */
export function move(thing: { update?: (timeS: number) => void } | null, timeS: number): void {
  try {
    thing?.update?.(timeS);
  } catch (error) {
    console.error("Something stands still in this world.", error);
    thing!.update = undefined;
  }
}
