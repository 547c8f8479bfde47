const tell = (error: unknown) => {
  console.error("Something in this world failed.", error);
};

/** Does what an area has to do by itself. When that fails, everybody else goes on. */
export function attempt(work: () => void): void {
  try {
    work();
  } catch (error) {
    tell(error);
  }
}

/** Lets something move that an area built. What fails once stands still from then on. */
export function move(thing: { update?: (timeS: number) => void } | null, timeS: number): void {
  try {
    thing?.update?.(timeS);
  } catch (error) {
    tell(error);
    thing!.update = undefined;
  }
}
