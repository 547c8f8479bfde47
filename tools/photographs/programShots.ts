import trainingPictures from "../../src/training/screens/preview/training.pictures";
import type { Picture } from "../../tests/tools/pictures";
import { type Effort, lapAddress } from "../lapPage";
import type { PhotographFile } from "./shot";

/** A picture of the program itself: a moment of a ride with its display, or one of its screens. */
export interface ProgramShot extends PhotographFile {
  language: "de" | "en";
  shows: RideMoment | Screen;
}

type Screen = Pick<Picture, "address" | "prepare" | "show">;

/** A moment of a ride, seen by one of the cameras that riders have. */
export interface RideMoment {
  /** Query of the page that rides a whole lap: route, hour, weather, camera and watts. */
  ride: string;
  efforts?: readonly Effort[];
  /** From here on, the camera follows: some seconds before the moment. */
  fromM: number;
  /**
   * First words of the event that makes the moment, as the lap's log names it. Without it, `afterS` counts from when
   * the camera has settled.
   */
  until?: string;
  afterS: number;
}

const moments: Readonly<Record<string, RideMoment>> = {
  "moment-sprint": {
    ride: "route=domrunde&time=night&weather=sun&view=tv&power=190&ghost=9.1",
    efforts: [
      { atM: 9_750, watts: 300 },
      { atM: 10_700, watts: 530 },
    ],
    fromM: 11_005,
    until: "markEnd sprint",
    afterS: 1.2,
  },
  // The message about overtaking comes two seconds after it.
  "moment-overtaking": {
    ride: "route=rotfels&time=evening&weather=sun&view=tv&ghost=5.9",
    fromM: 16_040,
    until: "overtake true",
    afterS: 2.6,
  },
  "moment-summit": {
    ride: "route=buchenhoehen&time=noon&weather=rain&view=tv&ghost=5.2",
    efforts: [{ atM: 5_830, watts: 480 }],
    fromM: 5_885,
    until: "markEnd kom",
    afterS: 1.3,
  },
  // Out of a hairpin and out of the saddle.
  "moment-climb": {
    ride: "route=falkenjoch-runde&time=evening&weather=sun&view=tv&power=220&ghost=6.4",
    efforts: [{ atM: 17_380, watts: 430 }],
    fromM: 17_385,
    afterS: 2.5,
  },
};

const television: RideMoment = {
  ride: "route=rebenhang&time=evening&weather=sun&view=tv&power=200",
  fromM: 1_640,
  afterS: 3,
};
const home: Screen = {
  address: "/app/src/app/preview/?theme=dark&connected",
  show: (page) => page.locator(".dot.ok").nth(2).waitFor(),
};
/** A sprint shortly before the line, while no words are shown. */
const game: Screen = {
  address: "/app/src/games/preview/?game=sprint&tile=0&until=finish&earlier=1.1",
  show: (page) => page.locator("body[data-ready]").waitFor({ state: "attached" }),
};
const training = trainingPictures.find(({ name }) => name === "training-workout-riding-dark")!;

const both = (name: string, shot: Pick<ProgramShot, "size" | "smallWidth" | "shows">) =>
  (["de", "en"] as const).map((language): [string, ProgramShot] => [
    `${name}-${language}`,
    { ...shot, language, file: `site/${name}-${language}.avif` },
  ]);

export const programShots: Readonly<Record<string, ProgramShot>> = Object.fromEntries([
  ...Object.entries(moments).flatMap(([name, shows]) =>
    both(name, { size: { width: 1280, height: 720 }, smallWidth: 640, shows }),
  ),
  ...both("television", { size: { width: 1920, height: 1080 }, smallWidth: 960, shows: television }),
  ...both("home", { size: { width: 1280, height: 800 }, shows: home }),
  ...both("phone", { size: { width: 390, height: 800 }, shows: home }),
  ...both("training", { size: { width: 1280, height: 720 }, smallWidth: 640, shows: training }),
  [
    "sprint",
    { file: "site/sprint.avif", size: { width: 1280, height: 720 }, smallWidth: 640, language: "de", shows: game },
  ],
]);

export const programPages = [lapAddress, home.address, training.address, game.address];
