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
  expect(keyboardRows("de", true).map((row) => row.join(""))).toEqual([
    "1234567890ß",
    "QWERTZUIOPÜ",
    "ASDFGHJKLÖÄ",
    "YXCVBNM-_.",
  ]);
  expect(keyboardRows("en", false)[1].join("")).toBe("qwertyuiop");
});

it.each(["de", "en"] as const)(
  "writes addresses, and every password of a usual keyboard, with the keys for %s",
  (language) => {
    const keys = (purpose: "address" | "password") =>
      [false, true].map((shift) => keyboardRows(language, shift, purpose));
    expect(keys("address").flat(2)).toEqual(expect.arrayContaining(["@", "+", "."]));
    const [plain, shifted] = keys("password");
    const usual = Array.from({ length: 94 }, (_, i) => String.fromCharCode(33 + i));
    expect([...plain, ...shifted].flat()).toEqual(expect.arrayContaining([...usual, "§", "€"]));
    // Shift must leave every row as long as it is: a key that disappears would take the focus along.
    expect(shifted.map((row) => row.length)).toEqual(plain.map((row) => row.length));
  },
);
