import { useCallback, useEffectEvent, useLayoutEffect, useState, type ReactNode } from "react";
import { translate } from "../../i18n/translate";
import { AppBackdrop } from "../../ui/AppBackdrop";
import { pushBackHandler } from "../../ui/navigation/backStack";
import { TopBar } from "../../ui/TopBar";
import { useLanguage } from "../../ui/useLanguage";
import { HrSetup } from "./menu/HrSetup";
import { TrainingMenu } from "./menu/TrainingMenu";
import { TrainingSummary } from "./menu/TrainingSummary";
import type { TrainingView } from "./menu/trainingView";
import { WorkoutDetail } from "./menu/WorkoutDetail";
import { WorkoutLibraryView } from "./menu/WorkoutLibraryView";
import { ZoneSetup } from "./menu/ZoneSetup";
import { ErgRide } from "./rides/ErgRide";
import { FreeRide } from "./rides/FreeRide";
import { Ftp20Ride } from "./rides/Ftp20Ride";
import { HrRide } from "./rides/HrRide";
import { RampRide } from "./rides/RampRide";
import { WorkoutRide } from "./rides/WorkoutRide";
import type { TrainingResult } from "./trainingResult";
import "./training.css";

const menu: TrainingView = { v: "menu" };

/** Training from the choice to the evaluation, with ways back between. */
export function TrainingScreen({ onExit }: { onExit: () => void }) {
  useLanguage();
  // The views that the rider has opened; the last one is shown.
  const [views, setViews] = useState<readonly TrainingView[]>([menu]);
  const view = views[views.length - 1];
  const go = useCallback((next: TrainingView) => setViews((before) => [...before, next]), []);
  const back = () => setViews((before) => (before.length > 1 ? before.slice(0, -1) : before));
  const home = () => setViews([menu]);
  // Whatever led to the ride, the way back from its evaluation leads to the menu.
  const finish = useCallback((r: TrainingResult) => setViews([menu, { v: "summary", r }]), []);

  const hasOwnBack =
    view.v === "library" || view.v === "workout" || view.v === "zone" || view.v === "hr" || view.v === "summary";
  const goBack = useEffectEvent(back);
  useLayoutEffect(
    () =>
      hasOwnBack
        ? pushBackHandler(() => {
            goBack();
            return true;
          })
        : undefined,
    [hasOwnBack],
  );
  useLayoutEffect(() => {
    scrollTo({ top: 0, behavior: "instant" });
  }, [view]);

  switch (view.v) {
    case "play":
      return <WorkoutRide workout={view.w} sprintsFree={view.sprintsFree} onDone={finish} />;
    case "hrRide":
      return <HrRide targetBpm={view.bpm} onDone={finish} />;
    case "ride":
      if (view.mode === "free") return <FreeRide onDone={finish} />;
      if (view.mode === "erg") return <ErgRide onDone={finish} />;
      return view.mode === "ftp20" ? <Ftp20Ride onDone={finish} /> : <RampRide onDone={finish} />;
    case "library":
      return (
        <Page title={translate("Workouts")} onBack={back}>
          <WorkoutLibraryView go={go} />
        </Page>
      );
    case "workout":
      return (
        <Page title={view.w.name()} onBack={back}>
          <WorkoutDetail workout={view.w} go={go} />
        </Page>
      );
    case "zone":
      return (
        <Page title={translate("Zone halten")} onBack={back}>
          <ZoneSetup go={go} />
        </Page>
      );
    case "hr":
      return (
        <Page title={translate("Pulstraining")} onBack={back}>
          <HrSetup go={go} />
        </Page>
      );
    // The navigation remembers the focus by the screen's class. With a class of its own, each evaluation begins at the
    // top.
    case "summary":
      return (
        <Page title={translate("Auswertung")} className={`ride-${view.r.ride?.id ?? "none"}`} onBack={home}>
          <TrainingSummary result={view.r} onDone={home} />
        </Page>
      );
    case "menu":
      return (
        <Page title={translate("Training")} onBack={onExit}>
          <TrainingMenu go={go} />
        </Page>
      );
  }
}

function Page({
  title,
  className = "",
  onBack,
  children,
}: {
  title: string;
  className?: string;
  onBack: () => void;
  children: ReactNode;
}) {
  return (
    <main className={`app training ${className}`}>
      <AppBackdrop />
      <TopBar title={title} onBack={onBack} />
      {children}
    </main>
  );
}
