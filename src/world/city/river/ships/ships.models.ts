import { cityModel } from "../../../../../tests/tools/cityModel";
import { shipBuilders } from "./shipTraffic";

const names = { ausflug: "excursion", fracht: "freight", motor: "motorboat" } as const;

export default Object.entries(names).map(([kind, name]) =>
  cityModel(`ship-${name}`, ({ kit }, detail) =>
    shipBuilders[kind as keyof typeof names]({ detail, mats: kit.rhein, seed: 5036 }),
  ),
);
