import { type AnimalClip, animalClips } from "../../../src/world/scenery/catalog/animalTraits";
import { figureRecipes } from "../kit/decorRecipes";
import type { Model } from "../kit/model";
import type { Recipes } from "../recipes";
import { antlered } from "./antlered";
import { bird } from "./birds";
import { cattle } from "./cattle";
import { farmyard } from "./farmyard";
import { flock } from "./flock";
import { glider } from "./gliders";
import { gliderForms } from "./gliderForms";
import { horses } from "./horses";
import { poultry } from "./poultry";
import { grazing, quadruped } from "./quadruped";
import { resting } from "./resting";
import { restingForms } from "./restingForms";
import { small } from "./small";
import { wild } from "./wild";

const onFourLegs = { ...cattle, ...flock, ...horses, ...farmyard, ...wild, ...antlered, ...small };

/** Animals that the program never moves. They stand as they would in the middle of a clip. */
const still: Record<string, (isLow: boolean) => Model> = {
  sheep: () => grazing("sheep", flock.an_sheep),
  horse: () => grazing("horse", horses.an_horse),
};

type Build<Form> = (name: string, form: Form, clips: readonly AnimalClip[], isLow: boolean) => Model;

const built = <Form>(forms: Readonly<Record<string, Form>>, build: Build<Form>) =>
  Object.fromEntries(
    Object.entries(forms).map(([name, form]) => [
      name,
      (isLow: boolean) => build(name, form, animalClips.get(name) ?? [], isLow),
    ]),
  );

const figures: Record<string, (isLow: boolean) => Model> = {
  ...built(onFourLegs, quadruped),
  ...built(poultry, bird),
  ...built(restingForms, resting),
  ...built(gliderForms, glider),
  ...still,
};

export const names: readonly string[] = Object.keys(figures);

export const recipes: Recipes = Object.assign(
  {},
  ...Object.entries(figures).map(([name, build]) => figureRecipes(name, build)),
) as Recipes;
