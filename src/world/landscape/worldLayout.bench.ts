import { bench } from "../../../tests/tools/bench";
import { routeCatalog, routePathFor } from "../routes/catalog";
import { buildWorldLayout } from "./worldLayout";

// The loading screen stands still for as long as this takes.
for (const entry of routeCatalog) {
  bench(`layout of ${entry.id}`, ({ time }) => {
    routePathFor(entry);
    buildWorldLayout(entry);
    // The roads beside the main one are kept for each entry: a copy has to find them anew.
    time("first ride, with the search for links", () => buildWorldLayout({ ...entry }));
    time("later rides", () => buildWorldLayout(entry));
  });
}
