import { translateFormat } from "../../i18n/translate";
import { badgeCatalog } from "./badges";
import { LevelBar, LevelPointsText, LevelRing } from "./LevelBar";
import { useProgress } from "./useProgress";

/** Tile on the home screen with the rider's level and badges. Opens the progress screen. */
export function ProgressHomeTile({ onOpen }: { onOpen: () => void }) {
  const {
    level,
    data: { badges },
  } = useProgress();
  return (
    <button type="button" className="progress-tile" onClick={onOpen}>
      <LevelRing info={level} />
      <span className="progress-tile-text">
        <span>
          <b>{translateFormat("Level {n}", { n: level.level })}</b>
          <span>
            {translateFormat("{n} von {m} Abzeichen", { n: Object.keys(badges).length, m: badgeCatalog.length })}
          </span>
        </span>
        <LevelBar info={level} />
        <small>
          <LevelPointsText info={level} />
        </small>
      </span>
      <svg className="home-arrow" viewBox="0 0 24 24" width="18" height="18" aria-hidden="true">
        <path d="M5 12h14M13 6l6 6-6 6" />
      </svg>
    </button>
  );
}
