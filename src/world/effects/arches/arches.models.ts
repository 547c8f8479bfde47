import { Group } from "three";
import { Disposer } from "../../../core/disposer";
import type { Model } from "../../../../tests/tools/models";
import type { CourseMark } from "../../records";
import { archLook } from "./archLook";
import { ArchParts } from "./archParts";

const marks: Record<CourseMark["kind"], CourseMark> = {
  kom: { kind: "kom", startM: 8320, endM: 13_900, gainM: 279, gradePct: 5 },
  sprint: { kind: "sprint", startM: 22_200, endM: 22_500, gainM: 0, gradePct: 0 },
};

const arch = (name: string, kind: CourseMark["kind"], isEnd: boolean): Model => ({
  name,
  build() {
    const owned = new Disposer();
    const group = new ArchParts(owned).arch(archLook(marks[kind], isEnd), isEnd);
    // Turned to show the side from which riders come.
    group.rotation.y = Math.PI;
    return { group: new Group().add(group), dispose: () => owned.dispose() };
  },
});

export default [
  arch("climb-arch", "kom", false),
  arch("summit-arch", "kom", true),
  arch("sprint-arch", "sprint", false),
];
