import type { Contract } from "../contract";
import { soundContract, soundFaults } from "../sound/soundContract";
import { loopSamples } from "./horizonLoop";

const menus = "music/tarnwell-horizon-loop.ogg";
const rides = soundContract(["so_music_"]);

export const contract: Contract = {
  files: [menus, ...rides.files],
  faultsOf: (file) => (file === menus ? Promise.resolve(soundFaults(file, loopSamples)) : rides.faultsOf(file)),
};
