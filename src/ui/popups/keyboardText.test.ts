import { expect, it } from "vitest";
import { editKeyboardText, keyboardAutoShift, keyboardRows } from "./keyboardText";

it.each([
  { text: "abcde", edit: { kind: "char", ch: "f" }, limit: 5, to: "abcde" },
  { text: "abcd", edit: { kind: "space" }, limit: 5, to: "abcd " },
  { text: "ab🚴", edit: { kind: "char", ch: "c" }, limit: 4, to: "ab🚴c" },
  { text: "ab🚴", edit: { kind: "back" }, limit: undefined, to: "ab" },
] as const)("$edit.kind after $text gives $to", ({ text, edit, limit, to }) => {
  expect(editKeyboardText(text, edit, limit)).toBe(to);
});

it("offers capitals where a name begins, and leaves ß alone", () => {
  expect(["", "Anna ", "Anna"].map(keyboardAutoShift)).toEqual([true, true, false]);
  expect(keyboardRows("de", true).map((row) => row.join(""))).toEqual(["1234567890ß", "QWERTZUIOPÜ", "ASDFGHJKLÖÄ", "YXCVBNM-_."]);
  expect(keyboardRows("en", false)[1].join("")).toBe("qwertyuiop");
});
