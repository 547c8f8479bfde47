import { expect, it } from "vitest";
import { groupLink, startFragment, stravaLink } from "./links";

const strava = "tarnwell://strava?strava=1&state=d.x&key=y";

it.each([
  { args: ["tarnwell://group/ABC-123/"], link: "tarnwell://group/ABC-123", fragment: "g=ABC-123" },
  { args: ["--flag", "tarnwell://friend/abcdef"], link: "tarnwell://friend/abcdef", fragment: "f=abcdef" },
  { args: ["tarnwell://group/ABC234", strava], link: "strava=1&state=d.x&key=y", fragment: "strava=1&state=d.x&key=y" },
  { args: ["tarnwell://strava"], link: "", fragment: undefined },
  { args: ["tarnwell://strava", "tarnwell://group/ABC234"], link: "", fragment: "g=ABC234" },
  { args: [strava.padEnd(4096, "z")], link: undefined, fragment: undefined },
  { args: ["tarnwell://strava:x?strava=1"], link: undefined, fragment: undefined },
  { args: ["tarnwell://friend/abc"], link: undefined, fragment: undefined },
  { args: ["tarnwell://friend/abcdefghijklm"], link: undefined, fragment: undefined },
  { args: ["tarnwell://group/ABC234/more"], link: undefined, fragment: undefined },
  { args: ["https://example.org/tarnwell://group/ABC234"], link: undefined, fragment: undefined },
])("reads $args: the page starts with $fragment, and hears $link while it runs", ({ args, link, fragment }) => {
  const start = ["Tarnwell.exe", ...args];
  expect([stravaLink(start) ?? groupLink(start), startFragment(start)]).toEqual([link, fragment]);
});
