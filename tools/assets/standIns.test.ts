import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, it } from "vitest";
import { StandIns } from "./standIns";

const bytes = (text: string) => Buffer.from(text);
let folder = "";
const write = (text: string) => writeFileSync(join(folder, "tree.glb"), text);
const read = () =>
  readdirSync(folder).includes("tree.glb") ? readFileSync(join(folder, "tree.glb"), "utf8") : undefined;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), "assets-"));
});
afterEach(() => rmSync(folder, { recursive: true }));

it.each([
  { before: "nothing", outcome: "new", after: "recipe", isOurs: true },
  { before: "our file", ours: "recipe", outcome: "unchanged", after: "recipe", isOurs: true },
  { before: "our file of an older recipe", ours: "old", outcome: "renewed", after: "recipe", isOurs: true },
  {
    before: "our file that somebody deleted",
    ours: "recipe",
    change: () => rmSync(join(folder, "tree.glb")),
    outcome: "new",
    after: "recipe",
    isOurs: true,
  },
  {
    before: "our file with somebody's changes",
    ours: "recipe",
    change: () => write("art"),
    outcome: "kept",
    after: "art",
    isOurs: false,
  },
  { before: "somebody's file", change: () => write("art"), outcome: "kept", after: "art", isOurs: false },
  {
    before: "a file that a broken run didn't note",
    ours: "old",
    change: () => write("recipe"),
    outcome: "unchanged",
    after: "recipe",
    isOurs: true,
  },
])("a recipe meets $before: $outcome", ({ ours, change, outcome, after, isOurs }) => {
  const standIns = new StandIns(folder, "trees");
  if (ours) standIns.put("tree.glb", bytes(ours));
  change?.();
  expect(standIns.put("tree.glb", bytes("recipe"))).toBe(outcome);
  expect(read()).toBe(after);
  expect(standIns.names()).toEqual(isOurs ? ["tree.glb"] : []);
  expect(standIns.put("tree.glb", bytes("next recipe"))).toBe(isOurs ? "renewed" : "kept");
  expect(readdirSync(folder).filter((file) => file !== "stand-ins")).toEqual(["tree.glb"]);
});

it.each([
  { file: "ours", outcome: "removed", after: undefined },
  { file: "somebody's by now", change: () => write("art"), outcome: "kept", after: "art" },
])("a row is gone, and its file is $file: $outcome", ({ change, outcome, after }) => {
  const standIns = new StandIns(folder, "trees");
  standIns.put("tree.glb", bytes("recipe"));
  change?.();
  expect(standIns.remove("tree.glb")).toBe(outcome);
  expect(read()).toBe(after);
  expect(standIns.names()).toEqual([]);
});
