import type { Steps } from "../../../../core/steps";
import { PeopleSet } from "../../people/peopleSet";
import { walkPath } from "../../people/walkPath";
import type { SectionPlacer } from "../../placement/sectionPlacer";
import type { DecorKit } from "../decorKit";
import type { EggSink } from "../eggSink";
import { villageWalks, walkStepM } from "./villageWalks";

/** Brings spectators and villagers to life. It comes last: who walks there finds a way past all that stands there. */
export function* bringPeople(placer: SectionPlacer, sink: EggSink, kit: DecorKit): Steps {
  const people = new PeopleSet(placer.world.theme.id);
  for (const person of placer.people) people.stand(person);
  for (const { points, speedMs, key } of yield* villageWalks(placer)) {
    people.walk(walkPath(points, walkStepM, placer.groundAt), speedMs, key);
    yield;
  }
  yield* people.build(sink, kit, placer.isLow ? "low" : "medium");
}
