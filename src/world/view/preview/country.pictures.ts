import { mkdir } from "node:fs/promises";
import type { Picture, Size } from "../../../../tests/tools/pictures";
import { realTimes, realWeathers } from "../../../core/settings";
import { picture } from "./world.pictures";

declare const rideOn: (frames: number) => void;

const small: Size = { width: 960, height: 540 };
const still = "&frames=40";
const beside = (turn: number, away = 14) => `&turn=${turn}&away=${away}`;

/**
 * Places worth a picture: where the country is at its thickest, where water, fields and cliffs lie beside the road,
 * where people live and cheer, and what a route is remembered by.
 */
const places: Record<string, string> = {
  "wood-buchenhoehen": "route=buchenhoehen&at=8225",
  "wood-klippenkueste": "route=klippenkueste&at=38970",
  "wood-weitblick": "route=weitblick&at=81100",
  "wood-spiegelsee": "route=spiegelsee&at=3500",
  "lake-spiegelsee": `route=spiegelsee&at=1350${beside(50)}`,
  "reeds-spiegelsee": `route=spiegelsee&at=20000${beside(50)}`,
  "river-spiegelsee": `route=spiegelsee&at=20950${beside(-50)}`,
  "vines-rebenhang": "route=rebenhang&at=29870",
  "pass-falkenjoch": "route=falkenjoch-runde&at=31750",
  "stacks-klippenkueste": `route=klippenkueste&at=6240${beside(-50)}`,
  "surf-klippenkueste": `route=klippenkueste&at=10070${beside(-50)}`,
  "river-rotfels": "route=rotfels&at=32320",
  "ice-raureif": `route=raureif&at=2900${beside(50)}`,
  "fields-weitblick": "route=weitblick&at=42030",
  "finish-weitblick": "route=weitblick&at=start&before=40",
  "finish-spiegelsee": "route=spiegelsee&at=start&before=40",
  "village-spiegelsee": "route=spiegelsee&at=2600",
  "village-rebenhang": "route=rebenhang&at=10330",
  "village-buchenhoehen": "route=buchenhoehen&at=20160",
  "village-klippenkueste": "route=klippenkueste&at=10210",
  "village-weitblick": "route=weitblick&at=40100",
  "village-raureif": "route=raureif&at=4680",
  "train-rotfels": "route=rotfels&at=15330",
  "wreck-klippenkueste": "route=klippenkueste&at=22380",
  "balloons-weitblick": "route=weitblick&at=75800",
  "chalet-falkenjoch": "route=falkenjoch-runde&at=28040",
  "summit-falkenjoch": "route=falkenjoch-runde&at=24000",
};

/** One view for each theme, which every hour and every weather has to suit. */
const themes: Record<string, string> = {
  spiegelsee: places["lake-spiegelsee"],
  raureif: places["ice-raureif"],
  rebenhang: places["vines-rebenhang"],
  buchenhoehen: places["wood-buchenhoehen"],
  falkenjoch: places["pass-falkenjoch"],
  klippenkueste: places["surf-klippenkueste"],
  rotfels: places["river-rotfels"],
  weitblick: places["fields-weitblick"],
};
const skies: Record<string, string> = {
  ...Object.fromEntries(realTimes.map((time) => [time, `time=${time}&weather=sun`])),
  ...Object.fromEntries(
    realWeathers.filter((weather) => weather !== "sun").map((weather) => [weather, `time=noon&weather=${weather}`]),
  ),
  storm: "time=night&weather=rain",
};

const waters: Record<string, string> = {
  river: places["river-spiegelsee"],
  pond: `route=buchenhoehen&at=21030${beside(60)}`,
  lake: places["lake-spiegelsee"],
  sea: places["surf-klippenkueste"],
  ice: places["ice-raureif"],
  city: `route=domrunde&at=8230${beside(-50)}`,
  flooded: `route=spiegelsee&flooded&at=700${beside(50)}`,
};

/** 400 m at 30 km/h, a picture every 0.2 s, in a folder of its own: what pops, flickers or jumps shows only there. */
const film = (name: string, query: string): Picture => {
  const shown = picture(`film-${name}`, `${query}&speed=8.33&frames=40`);
  return {
    ...shown,
    sizes: [{ width: 640, height: 360 }],
    async show(page) {
      await shown.show!(page);
      const folder = `pictures/film-${name}`;
      await mkdir(folder, { recursive: true });
      for (let i = 0; i < 240; i++) {
        await page.evaluate(() => rideOn(12));
        await page.screenshot({
          path: `${folder}/${String(i).padStart(3, "0")}.jpg`,
          type: "jpeg",
          quality: 90,
          timeout: 120_000,
        });
      }
    },
  };
};

export default [
  ...Object.entries(places).map(([name, query]) => film(name, `${query}&graphics=high`)),
  ...Object.entries(places).flatMap(([name, query]) =>
    ["high", "low"].map((tier) => picture(`world-${name}-${tier}`, `${query}&graphics=${tier}${still}`)),
  ),
  ...Object.entries(themes).flatMap(([name, query]) =>
    Object.entries(skies).map(([sky, choice]) => ({
      ...picture(`world-${name}-in-${sky}`, `${query}&${choice}${still}`),
      sizes: [small],
    })),
  ),
  ...Object.entries(waters).flatMap(([name, query]) =>
    ["noon", "dusk", "night"].map((time) => ({
      ...picture(`water-${name}-${time}`, `${query}&time=${time}&weather=sun${still}`),
      sizes: [small],
    })),
  ),
];
