import { bench } from "../../../tests/tools/bench";
import { BotRider } from "../riders/botRider";
import { botRoster } from "../riders/botRoster";
import { emptySnapshot } from "../riders/selfRider";
import { PackDirector } from "./packDirector";

bench("eight computer riders for one frame", ({ time }) => {
  const bots = botRoster(250, 75, 8).map((spec) => new BotRider(spec, () => 1, 1e9));
  const pack = new PackDirector(bots);
  const self = { ...emptySnapshot(), speedMs: 9 };
  let timeS = 0;
  time("tactics and riding", () => {
    timeS += 1 / 60;
    self.distM += self.speedMs / 60;
    pack.update(1 / 60, timeS, self);
    for (const bot of bots) bot.update(1 / 60, timeS);
  });
});
