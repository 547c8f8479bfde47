import type { Recipes } from "../recipes";
import { soundRecipes, type Sound } from "../sound/finished";
import { applause, cheer } from "./crowds";
import { cowbell, pigeons, woodpecker } from "./knocks";
import { cuckoo, finch, owl, raptor, thrush, titmouse, warbler, wren } from "./song";
import { crow, dog, frog, goat, gull, horse, sheep } from "./throats";

const named = (sounds: Readonly<Record<string, (name: string) => Sound>>) =>
  Object.fromEntries(Object.entries(sounds).map(([id, make]) => [id, () => make(id)]));

export const recipes: Recipes = soundRecipes(
  named({
    so_bird_01: titmouse,
    so_bird_02: finch,
    so_bird_03: thrush,
    so_bird_04: wren,
    so_bird_05: warbler,
    so_cowbell_01: (name) => cowbell(name, 470),
    so_cowbell_02: (name) => cowbell(name, 590),
    so_cowbell_03: (name) => cowbell(name, 385),
    so_crow_01: (name) =>
      crow(name, 2.64, [
        [0, 1.04, 0.7],
        [0.5, 0.95, 1],
        [1.36, 0.9, 0.9],
        [1.86, 1.08, 0.5],
      ]),
    so_crow_02: (name) =>
      crow(name, 1.6, [
        [0, 0.9, 1],
        [0.78, 0.88, 0.9],
      ]),
    so_crow_03: (name) =>
      crow(name, 1.95, [
        [0, 1.1, 0.6],
        [0.41, 1.02, 1],
        [1.16, 0.93, 0.85],
      ]),
    so_crow_04: (name) => crow(name, 0.54, [[0, 0.98, 1]]),
    so_crow_05: (name) =>
      crow(name, 2.3, [
        [0, 0.84, 0.9],
        [0.78, 0.9, 1],
        [1.66, 0.8, 0.6],
      ]),
    so_crowd_applause_01: (name) => applause(name, 60),
    so_crowd_applause_02: (name) => applause(name, 28),
    so_crowd_cheer_01: (name) => cheer(name, 44),
    so_crowd_cheer_02: (name) => cheer(name, 30),
    so_crowd_cheer_03: (name) => cheer(name, 56),
    so_cuckoo_01: cuckoo,
    so_dog_01: dog,
    so_frog_01: (name) =>
      frog(
        name,
        1.09,
        [
          [0.03, 0.3],
          [0.5, 0.42],
        ],
        640,
      ),
    so_frog_02: (name) =>
      frog(
        name,
        2.43,
        [
          [0.03, 0.22],
          [0.42, 0.24],
          [0.83, 0.22],
          [1.3, 0.7],
        ],
        820,
      ),
    so_frog_03: (name) =>
      frog(
        name,
        1.45,
        [
          [0.03, 0.5],
          [0.75, 0.55],
        ],
        540,
      ),
    so_frog_04: (name) =>
      frog(
        name,
        2.2,
        [
          [0.03, 0.16],
          [0.3, 0.17],
          [0.58, 0.16],
          [0.87, 0.17],
          [1.5, 0.45],
        ],
        930,
      ),
    so_goat_01: (name) => goat(name, 0.96, 360),
    so_goat_02: (name) => goat(name, 0.81, 430),
    so_goat_03: (name) => goat(name, 1.38, 315),
    so_gull_01: (name) => gull(name, 0.7, [[0.02, 0.55, 900]]),
    so_gull_02: (name) =>
      gull(name, 1.66, [
        [0.02, 0.5, 860],
        [0.62, 0.28, 960],
        [0.98, 0.27, 940],
        [1.32, 0.24, 900],
      ]),
    so_gull_03: (name) =>
      gull(name, 1.9, [
        [0.02, 0.75, 780],
        [0.95, 0.7, 800],
      ]),
    so_gull_04: (name) =>
      gull(name, 2.32, [
        [0.02, 0.24, 1010],
        [0.33, 0.24, 1040],
        [0.64, 0.25, 1050],
        [0.96, 0.25, 1020],
        [1.29, 0.26, 980],
        [1.64, 0.45, 900],
      ]),
    so_gull_05: (name) =>
      gull(name, 2.49, [
        [0.02, 0.9, 840],
        [1.1, 0.4, 920],
        [1.62, 0.38, 900],
        [2.08, 0.3, 860],
      ]),
    so_horse_01: horse,
    so_owl_01: (name) => owl(name, 1.07, [395, 425, 420, 385]),
    so_owl_02: (name) => owl(name, 1.1, [370, 405, 432, 410]),
    so_owl_03: (name) => owl(name, 1.17, [430, 418, 440, 400]),
    so_pigeons_01: (name) => pigeons(name, 1.6, 7),
    so_pigeons_02: (name) => pigeons(name, 1.64, 12),
    so_raptor_01: (name) =>
      raptor(
        name,
        [
          [0.03, 0.8],
          [1.15, 0.85],
        ],
        2.17,
      ),
    so_raptor_02: (name) => raptor(name, [[0.03, 1.15]], 1.4),
    so_raptor_03: (name) => raptor(name, [[0.03, 0.78]], 0.99),
    so_sheep_01: (name) => sheep(name, 0.7, 168),
    so_sheep_02: (name) => sheep(name, 0.76, 144),
    so_sheep_03: (name) => sheep(name, 0.46, 190),
    so_sheep_04: (name) => sheep(name, 0.68, 155),
    so_sheep_05: (name) => sheep(name, 0.73, 178),
    so_woodpecker_01: (name) => woodpecker(name, [[0.03, 15]], 2.2),
    so_woodpecker_02: (name) =>
      woodpecker(
        name,
        [
          [0.03, 13],
          [1.35, 11],
        ],
        2.4,
      ),
  }),
  2,
);
