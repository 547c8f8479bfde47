import { useMemo } from "react";
import { formatNumber } from "../../i18n/format";
import { translate, translateFormat } from "../../i18n/translate";
import { AppBackdrop } from "../../ui/AppBackdrop";
import { Section } from "../../ui/Section";
import { StatValue } from "../../ui/StatValue";
import { TopBar } from "../../ui/TopBar";
import { useLanguage } from "../../ui/useLanguage";
import { badgeCatalog } from "../progress/badges";
import { LevelBar, LevelRing } from "../progress/LevelBar";
import type { LevelInfo } from "../progress/points";
import { entryOf } from "../progress/progressRecord";
import { progressStats } from "../progress/progressStats";
import { useProgress } from "../progress/useProgress";
import { BadgeCard } from "./progress/BadgeCard";
import { BestMarkTimes } from "./progress/BestMarkTimes";
import { LatestPoints } from "./progress/LatestPoints";
import "./progress/progressScreen.css";

/** Shows the rider's level, badges, best times and points. */
export function ProgressScreen({ onExit }: { onExit: () => void }) {
  useLanguage();
  const { level, data } = useProgress();
  const { ledger, segments, badges } = data;
  const stats = useMemo(() => progressStats({ ledger, segments }), [ledger, segments]);
  const all = badgeCatalog.map((badge) => ({ badge, earned: entryOf(badges, badge.id) }));
  const [earned, missing] = [all.filter((each) => each.earned), all.filter((each) => !each.earned)];
  return (
    <main className="app progress">
      <AppBackdrop />
      <TopBar title={translate("Fortschritt")} onBack={onExit} />
      <LevelHero info={level} />
      <div className="card stats">
        <StatValue label={translate("Punkte")} value={formatNumber(level.points)} />
        <StatValue label={translate("Fahrten")} value={formatNumber(stats.rides)} />
        <StatValue label={translate("Strecke")} value={formatNumber(stats.distM / 1000)} unit="km" />
        <StatValue label={translate("Höhenmeter")} value={formatNumber(stats.ascentM)} unit="m" />
      </div>
      <Section
        id="badges"
        title={translate("Abzeichen")}
        right={<span>{translateFormat("{n} von {m}", { n: earned.length, m: all.length })}</span>}
      >
        {earned.length > 0 ? (
          <ul className="badge-cards">
            {earned.map(({ badge, earned: at }) => (
              <BadgeCard key={badge.id} badge={badge} earnedAt={at?.at} />
            ))}
          </ul>
        ) : (
          <p>{translate("Fahr los: Schon die erste Fahrt bringt dein erstes Abzeichen.")}</p>
        )}
        {missing.length > 0 && earned.length > 0 && <h4>{translate("Noch zu holen")}</h4>}
        {missing.length > 0 && (
          <ul className="badge-cards">
            {missing.map(({ badge }) => {
              const [current, target] = badge.goal(stats);
              return <BadgeCard key={badge.id} badge={badge} current={current} target={target} />;
            })}
          </ul>
        )}
      </Section>
      <BestMarkTimes segments={segments} />
      <LatestPoints ledger={ledger} />
    </main>
  );
}

function LevelHero({ info }: { info: LevelInfo }) {
  const { level, points, next } = info;
  return (
    <div className="card level-hero">
      <LevelRing info={info} />
      <div>
        <p className="kicker">{translate("Dein Level")}</p>
        <h1>{translateFormat("Level {n}", { n: level })}</h1>
        <LevelBar info={info} />
        <p>
          {next === null
            ? translate("Höchstes Level erreicht")
            : translateFormat("Noch {n} Punkte bis Level {l}", { n: formatNumber(next - points), l: level + 1 })}
        </p>
      </div>
    </div>
  );
}
