import { translate, translateFormat } from "../../i18n/translate";
import { cosmeticSlotNames, cosmeticSlots, cosmeticsOfSlot, unlockedCosmetic } from "../../training/progress/cosmetics";
import { useProgress } from "../../training/progress/useProgress";
import { SegmentedControl } from "../../ui/SegmentedControl";
import { SettingsRow } from "./rows";

const standard = "standard";

/**
 * Choices of colours and patterns for rider and bike. Those of higher levels are shown, but locked: they are something
 * to ride for.
 */
export function CosmeticRows() {
  const progress = useProgress();
  const { level } = progress.level;
  return cosmeticSlots.map((slot) => {
    const label = translate(cosmeticSlotNames[slot]);
    const items = cosmeticsOfSlot(slot).map((item) => {
      const isLocked = item.level > level;
      return {
        value: item.id,
        label: translate(item.name),
        disabled: isLocked,
        hint: isLocked ? translateFormat("Level {n}", { n: item.level }) : undefined,
      };
    });
    return (
      <SettingsRow key={slot} label={label}>
        <SegmentedControl
          label={label}
          value={unlockedCosmetic(slot, progress.data.cosmetics.chosen, level)?.id ?? standard}
          options={[{ value: standard, label: translate("Standard") }, ...items]}
          onChange={(id) => progress.choose(slot, id === standard ? null : id)}
        />
      </SettingsRow>
    );
  });
}
