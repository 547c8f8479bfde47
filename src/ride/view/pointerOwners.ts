export type ScreenSide = "L" | "R";
export interface SideChange {
  side: ScreenSide;
  down: boolean;
}

/** Which fingers hold which side. A finger keeps its side wherever it slides. */
export class PointerOwners {
  readonly #sides = new Map<number, ScreenSide>();

  press(pointer: number, side: ScreenSide): SideChange[] {
    return this.#change(() => this.#sides.set(pointer, side));
  }

  release(pointer: number): SideChange[] {
    return this.#change(() => this.#sides.delete(pointer));
  }

  releaseAll(): SideChange[] {
    return this.#change(() => this.#sides.clear());
  }

  #change(run: () => void): SideChange[] {
    const isHeld = (side: ScreenSide) => [...this.#sides.values()].includes(side);
    const before = { L: isHeld("L"), R: isHeld("R") };
    run();
    return (["L", "R"] as const)
      .filter((side) => isHeld(side) !== before[side])
      .map((side) => ({ side, down: !before[side] }));
  }
}
