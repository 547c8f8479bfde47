import { expect, it } from "vitest";
import { groupServiceOrigin, groupServiceUrl } from "./groupService";

it.each([
  { configured: "wss://ride.example/live?v=1", origin: "https://ride.example" },
  { configured: "ws://10.0.0.2:81", origin: "http://10.0.0.2:81" },
  { configured: "https://ride.example", origin: "" },
  { configured: "ws:// ", origin: "" },
  { configured: "", origin: "" },
  { configured: undefined, origin: "https://tarnwell.example:8443" },
])("finds the service at $configured", ({ configured, origin }) => {
  expect(groupServiceOrigin(groupServiceUrl(configured, { protocol: "https:", host: "tarnwell.example:8443" }))).toBe(
    origin,
  );
});

it("looks on this machine from the desktop program", () => {
  expect(groupServiceOrigin(groupServiceUrl(undefined, { protocol: "app:", host: "tarnwell" }))).toBe(
    "http://localhost:5180",
  );
});
