import { useEffect, useState } from "react";
import type { BikeType } from "../../core/settings";
import { translate, type TextKey } from "../../i18n/translate";
import { changeSettings, useSettings } from "../../ui/useSettings";
import { availableBikeTypes } from "../../world/riders/bikeTypes";
import { ChoiceRow } from "./rows";

const bikeNames: Readonly<Record<BikeType, TextKey>> = {
  road: "Rennrad",
  aero: "Aero",
  gravel: "Gravel",
  stadtrad: "Stadtrad",
  mamachari: "Hollandrad",
  cruiser: "Cruiser",
  beach: "Beachcruiser",
};

/** Lets the rider choose a type of bike. Hidden while there is only one. */
export function BikeRow({ findTypes = availableBikeTypes }) {
  const { bikeType } = useSettings();
  const [available, setAvailable] = useState<readonly BikeType[]>(["road"]);
  useEffect(() => {
    let open = true;
    void findTypes().then((types) => {
      if (open) setAvailable(types);
    });
    return () => {
      open = false;
    };
  }, [findTypes]);
  if (available.length < 2) return null;
  const options = Object.fromEntries(available.map((type) => [type, translate(bikeNames[type])])) as Record<
    BikeType,
    string
  >;
  // The stored choice isn't changed, in case its model can be loaded again.
  const shown = available.includes(bikeType) ? bikeType : "road";
  return (
    <ChoiceRow
      label={translate("Radtyp")}
      value={shown}
      options={options}
      onChange={(next) => changeSettings({ bikeType: next })}
    />
  );
}
