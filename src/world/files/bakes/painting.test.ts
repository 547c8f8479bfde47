import { expect, it } from "vitest";
import { whole, waiting } from "../../../core/steps";
import { Painting } from "./painting";

const dots = () => {
  let painted = 0;
  const painting = new Painting("dots", function* () {
    yield;
    painted++;
    return { by: "the page" };
  });
  return { painting, count: () => painted };
};

it("shows what another thread has painted, and waits for one that has begun", async () => {
  const { painting, count } = dots();
  let finish: (picture: object) => void = () => {};
  const painter = {
    ask: (_: string, name: string) =>
      new Promise<object>((resolve) => {
        finish = () => resolve({ by: `who was asked for ${name}` });
      }),
  };
  const asked = painting.letPaint(painter);
  const steps = painting.steps();
  expect(steps.next().value).toBe(waiting);
  finish({});
  await asked;
  expect(steps.next()).toEqual({ done: true, value: { by: "who was asked for dots" } });
  expect(painting.picture).toEqual({ by: "who was asked for dots" });
  expect(count()).toBe(0);
});

it("paints once by itself when nobody else can", async () => {
  const { painting, count } = dots();
  await painting.letPaint({ ask: async () => undefined });
  const [one, other] = [painting.steps(), painting.steps()];
  one.next();
  other.next();
  expect(whole(one)).toBe(whole(other));
  expect(painting.picture).toEqual({ by: "the page" });
  await painting.letPaint({
    ask: () => {
      throw new Error("nobody needs to be asked");
    },
  });
  expect(count()).toBe(2);
});
