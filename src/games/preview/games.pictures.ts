import { phone, type Picture } from "../../../tests/tools/pictures";
import { tinyScript } from "../../../tests/tools/tinyGame";
import type { GameScript } from "./gameScript";
import { gameScripts } from "./scripts";

const preview = "/app/src/games/preview/";
const laptop = { width: 1280, height: 720 };
const strip = { width: 1920, height: 540 };

const picture = (name: string, query: string, more: Partial<Picture> = {}): Picture => ({
  name: `games-${name}`,
  address: `${preview}?${query}`,
  languages: ["de"],
  sizes: [laptop],
  show: (page) => page.locator("body[data-ready]").waitFor({ state: "attached", timeout: 300_000 }),
  ...more,
});

const picturesOf = (id: string, { stills, films }: GameScript): Picture[] => [
  ...Object.entries(stills).flatMap(([name, seconds]) => [
    picture(`${id}-${name}`, `game=${id}&seconds=${seconds}`, { sizes: [laptop, phone] }),
    picture(`${id}-${name}-night`, `game=${id}&seconds=${seconds}&theme=dark`),
  ]),
  ...Object.keys(films).map((name) => picture(`${id}-film-${name}`, `game=${id}&film=${name}`, { sizes: [strip] })),
];

export default [
  ...[...gameScripts].flatMap(([id, script]) => picturesOf(id, script)),
  ...picturesOf("tiny", tinyScript),
] satisfies Picture[];
