import { createHash } from "node:crypto";
import { readFileSync } from "node:fs";
import { expect, it } from "vitest";
import { contentPolicy } from "./contentPolicy";

it("opens the way to services by their origins, for a socket also by plain requests", () => {
  expect(
    contentPolicy(["https://www.example.org/api", "wss://ride.example/live", "ws://localhost:5180/live"]),
  ).toContain(
    "; connect-src 'self' blob: https://www.example.org wss://ride.example https://ride.example ws://localhost:5180 http://localhost:5180; ",
  );
});

it("knows the rules that are written into the program's page: after a change of theirs, it needs their new hash", () => {
  const hash = createHash("sha256").update(readFileSync("src/app/intro/firstPicture.css")).digest("base64");
  expect(contentPolicy()).toContain(`style-src 'self' 'sha256-${hash}'; `);
});
