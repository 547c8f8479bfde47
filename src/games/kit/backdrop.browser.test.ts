import { expect, it, vi } from "vitest";
import { GameBackdrop } from "./backdrop";
import type { Sprite } from "./sprites";

const screen = { w: 1280, h: 800, dpr: 1, dark: false };
const tile = { w: 320, h: 140, dpr: 1, dark: false };

const game = () =>
  new GameBackdrop<{ sky: Sprite }>(function* ({ w, h, dpr }, sprite) {
    return { sky: yield* sprite(w, h, dpr, (ctx) => ctx.fillRect(0, 0, 1, 1)) };
  });

function ready(backdrop: ReturnType<typeof game>, canvas: typeof screen) {
  while (!backdrop.prepare(canvas, 1));
  return backdrop.current!.sky.image;
}

it("keeps one backdrop for a whole screen, and those of tiles", () => {
  const [first, second, third] = [game(), game(), game()];
  const small = ready(first, tile);
  const large = ready(second, screen);
  expect(ready(second, { ...screen })).toBe(large);
  ready(third, screen);
  expect([small.width, large.width, second.current, third.current!.sky.w]).toEqual([320, 0, undefined, 1280]);
  for (const backdrop of [first, third]) backdrop.drop();
});

it("does without where nothing can be painted", () => {
  const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
  const broken = new GameBackdrop<object>(function* () {
    yield;
    throw new Error("no canvas");
  });
  while (!broken.prepare(screen, 1));
  expect([broken.current, broken.prepare(screen, 1)]).toEqual([undefined, true]);
  expect(warn).toHaveBeenCalledOnce();
  warn.mockRestore();
});
