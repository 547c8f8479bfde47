import { expect, it } from "vitest";
import { contentPolicy } from "./contentPolicy";

it("opens the way to services by their origins, for a socket also by plain requests", () => {
  expect(contentPolicy(["https://www.example.org/api", "wss://ride.example/live", "ws://localhost:5180/live"]))
    .toContain("; connect-src 'self' blob: https://www.example.org wss://ride.example https://ride.example ws://localhost:5180 http://localhost:5180; ");
});
