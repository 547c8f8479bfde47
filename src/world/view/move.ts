const tell = (error: unknown) => {
  console.error("Something in this world failed.", error);
};

/** Runs the work of one area of the world. An error is logged and doesn't stop the others. */
export function attempt(work: () => void): void {
  try {
    work();
  } catch (error) {
    tell(error);
  }
}

/** Updates something that moves. If that fails once, it stands still from then on. */
export function move(thing: { update?: (timeS: number) => void } | null, timeS: number): void {
  try {
    thing?.update?.(timeS);
  } catch (error) {
    tell(error);
    thing!.update = undefined;
  }
}
