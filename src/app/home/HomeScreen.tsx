import { useSyncExternalStore, type ReactNode } from "react";
import { translate } from "../../i18n/translate";
import { groupHomeCard, onGroupHomeCard } from "../../online/groups/groupHomeCard";
import { ProgressHomeTile } from "../../training/progress/ProgressHomeTile";
import { AppBackdrop } from "../../ui/AppBackdrop";
import { illustrationUrl, screenPictureUrl } from "../../ui/illustrations";
import { Photo } from "../../ui/Photo";
import { Section } from "../../ui/Section";
import { useLanguage } from "../../ui/useLanguage";
import { hasTrainer, useHubValue } from "../../ui/useTrainerHub";
import { GpuBanner } from "../gpuHint/GpuBanner";
import type { ScreenId } from "../screenIds";
import trainingArt from "./art/training.svg";
import { ConnectBanner } from "./ConnectBanner";
import { EventsCardArt } from "./EventsCardArt";
import { FeatureCard, FeaturePicture } from "./FeatureCard";
import { Hero } from "./Hero";
import { HomeHeader } from "./HomeHeader";
import { historyPicture, homeTiles } from "./homeTiles";
import "./home.css";

interface Props {
  go: (screen: ScreenId) => void;
  /** Opens the rides at fixed times. Without it, the history takes the place of their card. */
  onEvents?: () => void;
  /** A notice for the top of the screen, such as that a ride was saved. */
  news?: ReactNode;
}

const groupText = () => groupHomeCard().sub;

/** Where riders arrive, unless an invitation has brought them, and where every way back leads. */
export function HomeScreen({ go, onEvents, news }: Props) {
  const isConnected = useHubValue(hasTrainer);
  useLanguage();
  useSyncExternalStore(onGroupHomeCard, groupText);
  const eventsPicture = illustrationUrl("home/mitfahren");
  return (
    <div className="app home">
      <AppBackdrop />
      <HomeHeader go={go} />
      {news}
      <GpuBanner />
      {!isConnected && <ConnectBanner onPress={() => go("devices")} />}
      <main className="features">
        <Hero onPress={() => go("ride")} />
        {onEvents && (
          <FeatureCard
            picture={eventsPicture ? <FeaturePicture src={eventsPicture} /> : <EventsCardArt />}
            kicker={translate("Ausfahrten")}
            title={translate("Gemeinsam fahren")}
            text={translate("Ausfahrten zu festen Zeiten. Alle starten zusammen.")}
            action={translate("Termine ansehen")}
            onPress={onEvents}
          />
        )}
        <FeatureCard
          picture={<FeaturePicture src={screenPictureUrl("training") ?? trainingArt} />}
          title={translate("Training")}
          text={translate("Freie Fahrt, feste Watt, Workouts und FTP-Test.")}
          onPress={() => go("training")}
        />
        {!onEvents && (
          <FeatureCard
            picture={<FeaturePicture src={historyPicture()} />}
            title={translate("Verlauf")}
            text={translate("Deine Fahrten, Bestwerte und Export für Strava.")}
            onPress={() => go("history")}
          />
        )}
      </main>
      <ProgressHomeTile onOpen={() => go("progress")} />
      <Section id="home-more" title={translate("Mehr")}>
        <div className="home-tiles">
          {homeTiles({ withHistory: onEvents !== undefined }).map(({ id, title, sub, img }) => (
            <button key={id} type="button" className="home-tile" onClick={() => go(id)}>
              <Photo loading="lazy" src={img} sizes="(width < 700px) 7.5rem, (width < 1100px) 32vw, 18vw" />
              <span>
                <b>{title}</b>
                <span>{sub}</span>
              </span>
            </button>
          ))}
        </div>
      </Section>
      <p className="note">
        {translate("Training auf eigene Verantwortung. Bei Schwindel oder Schmerzen sofort aufhören.")}
      </p>
    </div>
  );
}
