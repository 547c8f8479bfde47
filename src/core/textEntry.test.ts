import { expect, it } from "vitest";
import { isTextEntry } from "./textEntry";

it.each([
  { target: { tagName: "INPUT", type: "text" }, typing: true },
  { target: { tagName: "INPUT", type: "range" }, typing: false },
  { target: { tagName: "TEXTAREA", type: "textarea" }, typing: true },
  { target: { tagName: "DIV", isContentEditable: true }, typing: true },
  { target: { tagName: "BUTTON", type: "button", isContentEditable: false }, typing: false },
  { target: null, typing: false },
])("keys pressed in $target belong to the text: $typing", ({ target, typing }) => {
  expect(isTextEntry(target as EventTarget | null)).toBe(typing);
});
