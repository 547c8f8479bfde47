import type { GroupResultRow } from "../../../core/groupResults";
import { translate, type TextKey } from "../../../i18n/translate";
import { withoutResult, type Fellow } from "./fellows";
import { RiderNames } from "./RiderNames";

interface Props {
  fellows: readonly Fellow[];
  results: readonly GroupResultRow[];
  ownIds: ReadonlySet<string>;
  /** Whether everybody rides to the same finish. On a free ride, nobody counts as still under way. */
  isEvent: boolean;
}

/** Who was on the road with the rider and isn't in the list of results. */
export function RodeAlong({ fellows, results, ownIds, isEvent }: Props) {
  const missing = withoutResult(fellows, results, ownIds);
  const isUnderway = ({ isHere }: Fellow) => isEvent && isHere;
  const groups: readonly [title: TextKey, riders: Fellow[]][] = [
    ["Noch unterwegs", missing.filter(isUnderway)],
    ["Mit dabei", missing.filter((fellow) => !isUnderway(fellow))],
  ];
  return groups.map(
    ([title, riders]) =>
      riders.length > 0 && (
        <section key={title} className="ev-along">
          <h2>{translate(title)}</h2>
          <RiderNames names={riders.map(({ name }) => name)} />
        </section>
      ),
  );
}
