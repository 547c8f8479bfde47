import type { Picture } from "../../../../tests/tools/pictures";
import { picture } from "../../view/preview/world.pictures";

/** A rider comes towards an arch. */
const arch = (name: string, query: string): Picture => ({
  ...picture(`arch-${name}`, `${query}&frames=40&speed=1`),
  sizes: [{ width: 1280, height: 720 }],
});
const climb = (beforeM: number) => `route=rebenhang&at=${8320 - beforeM}`;

export default [
  ...[100, 40, 10].map((beforeM) => arch(`from-${beforeM}-m`, climb(beforeM))),
  arch("night", `${climb(40)}&time=night&weather=sun`),
  arch("low", `${climb(40)}&graphics=low`),
  arch("snow", "route=raureif&at=3040"),
  arch("summit", "route=rebenhang&at=13875"),
  arch("town", "route=domrunde&at=11030"),
  arch("fork", "route=spiegelsee&at=18725"),
  arch("behind", `${climb(-14)}&turn=180&away=16`),
];
