import { soundContract } from "../sound/soundContract";

const families = [
  "bird",
  "cowbell",
  "crow",
  "crowd",
  "cuckoo",
  "dog",
  "frog",
  "goat",
  "gull",
  "horse",
  "owl",
  "pigeons",
  "raptor",
  "sheep",
  "woodpecker",
];

export const contract = soundContract(
  families.map((family) => `so_${family}_`),
  "so_owl_01",
);
