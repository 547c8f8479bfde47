import { memo, useEffect, useRef, useState } from "react";
import { NoTrainerBanner } from "../../devices/NoTrainerBanner";
import { translate } from "../../i18n/translate";
import { TopBar } from "../../ui/TopBar";
import { useLanguage } from "../../ui/useLanguage";
import { useMediaQuery } from "../../ui/useMediaQuery";
import { useHubValue } from "../../ui/useTrainerHub";
import { isDarkTheme } from "../kit/darkTheme";
import { bestGameScore, loadGameScores } from "../scores/gameScores";
import { gameCatalog } from "./gameCatalog";
import { GameTile } from "./GameTile";
import "./games.css";

interface Props {
  onPick: (gameId: string) => void;
  onExit: () => void;
  /** The game that was played last. */
  focusId?: string;
}

/** One tile for each game. */
export const GamePicker = memo(function GamePicker({ onPick, onExit, focusId }: Props) {
  useLanguage();
  const theme = useThemeKey();
  const [highlighted, setHighlighted] = useState<string>();
  const tiles = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const index = Math.max(
      0,
      gameCatalog.findIndex(({ id }) => id === focusId),
    );
    tiles.current?.querySelectorAll("button")[index]?.focus({ preventScroll: true });
  }, [focusId]);

  const scores = loadGameScores();
  return (
    <main className="app g-pick">
      <TopBar title={translate("Minispiele")} onBack={onExit} />
      <NoTrainerBanner text="Kein Trainer verbunden. Du kannst die Spiele trotzdem ausprobieren." isPrimary />
      <div className="g-tiles" ref={tiles}>
        {gameCatalog.map((def, index) => (
          <GameTile
            key={def.id}
            def={def}
            best={bestGameScore(scores, def.id)}
            theme={theme}
            index={index}
            onPick={onPick}
            isHighlighted={def.id === highlighted}
            onHighlight={(on) => setHighlighted((now) => (on ? def.id : now === def.id ? undefined : now))}
          />
        ))}
      </div>
    </main>
  );
});

/** A key that changes whenever the colours may have changed. */
function useThemeKey(): string {
  useMediaQuery("(prefers-color-scheme: dark)");
  return useHubValue(({ settings }) => `${settings.theme}:${isDarkTheme()}`);
}
