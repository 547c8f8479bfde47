import { formatNumber } from "../../i18n/format";
import { translate } from "../../i18n/translate";
import { gameImageUrl } from "../../ui/illustrations";
import { Photo } from "../../ui/Photo";
import type { GameDefinition, GameScoreEntry } from "../records";
import { PlayIcon } from "../stage/PlayIcon";
import { StarRow } from "../stage/StarRow";
import { GamePreviewCanvas } from "./GamePreviewCanvas";
import { PreviewErrorBoundary } from "./PreviewErrorBoundary";

interface Props {
  def: GameDefinition;
  best: GameScoreEntry | null;
  theme: string;
  /** Place among the tiles, from 0. The picture of the first one is loaded with high priority. */
  index: number;
  isHighlighted: boolean;
  onHighlight: (on: boolean) => void;
  onPick: (gameId: string) => void;
}

/** The `sizes` of the picture, which is wider than the tile: the tile cuts it at its sides. */
const sizes = "(width >= 1100px) 32vw, (width >= 600px) 64vw, 85vw";

/** Shows the game's picture, which gives way to the game itself while the rider looks at it. */
export function GameTile({ def, best, theme, index, isHighlighted, onHighlight, onPick }: Props) {
  const picture = gameImageUrl(def.id);
  const enter = () => onHighlight(true);
  const leave = () => onHighlight(false);
  return (
    <button
      type="button"
      className="g-tile"
      onClick={() => onPick(def.id)}
      onFocus={enter}
      onBlur={leave}
      onPointerEnter={enter}
      onPointerLeave={leave}
    >
      <span className={picture ? "g-thumb has-img" : "g-thumb"}>
        {picture && (
          <Photo
            src={picture}
            sizes={sizes}
            aria-hidden="true"
            loading={index < 4 ? "eager" : "lazy"}
            fetchPriority={index === 0 ? "high" : undefined}
          />
        )}
        {(!picture || isHighlighted) && (
          <PreviewErrorBoundary id={def.id}>
            <GamePreviewCanvas def={def} active={isHighlighted} theme={theme} />
          </PreviewErrorBoundary>
        )}
        <span className="g-thumb-play">
          <PlayIcon />
        </span>
      </span>
      <span className="g-tile-body">
        <b className="g-tile-title">{def.name()}</b>
        {!best && <span className="g-new">{translate("Neu")}</span>}
        <span className="g-tile-tagline">{def.tagline()}</span>
        {best && (
          <span className="g-tile-best">
            {translate("Bestwert")} <b>{formatNumber(best.score)}</b>
            {best.stars !== undefined && <StarRow n={best.stars} size="small" />}
          </span>
        )}
      </span>
    </button>
  );
}
