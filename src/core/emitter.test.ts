import { expect, it } from "vitest";
import { Emitter } from "./emitter";

it("calls exactly those who listened when the round began, each once", () => {
  const onShift = new Emitter<number>();
  const heard: string[] = [];
  const second = (gear: number) => {
    heard.push(`second ${gear}`);
  };
  onShift.on((gear) => {
    heard.push(`first ${gear}`);
    stopSecond();
    onShift.on(() => {
      heard.push("late");
    });
  });
  const stopSecond = onShift.on(second);
  onShift.on(second);
  onShift.emit(7);
  expect(heard).toEqual(["first 7", "second 7"]);
  onShift.emit(8);
  expect(heard.slice(2)).toEqual(["first 8", "late"]);
  onShift.clear();
  onShift.emit(9);
  expect(heard).toHaveLength(4);
});

it("lets a handler's exception reach the caller", () => {
  const onChange = new Emitter();
  onChange.on(() => {
    throw new Error("broken");
  });
  expect(() => onChange.emit()).toThrow("broken");
});
