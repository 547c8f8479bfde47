import { Activity, useLayoutEffect, useRef, useState } from "react";
import { translate, translateFormat } from "../../i18n/translate";
import { AppBackdrop } from "../../ui/AppBackdrop";
import { EmptyState } from "../../ui/EmptyState";
import { screenPictureUrl } from "../../ui/illustrations";
import { ScreenHero } from "../../ui/ScreenHero";
import { TopBar } from "../../ui/TopBar";
import { useBackToClose } from "../../ui/useBackToClose";
import { useLanguage } from "../../ui/useLanguage";
import { useSettings } from "../../ui/useSettings";
import { dropPowerCurve } from "../analysis/powerCurves";
import { formatDateTime, formatHoursMinutes, formatKm } from "../analysis/rideTexts";
import { RideDetail } from "../detail/RideDetail";
import { deleteSavedRide, loadSavedRide } from "../record/rideHistory";
import type { RideMeta, RideRecord } from "../records";
import { rideCountText } from "./history/historyTexts";
import { PeriodOverview } from "./history/PeriodOverview";
import { PersonalBests } from "./history/PersonalBests";
import { RideList } from "./history/RideList";
import { useSavedRides } from "./history/useSavedRides";
import "./history/history.css";

/** Lists all stored rides with their totals, and shows the evaluation of each. */
export function HistoryScreen({ onExit }: { onExit: () => void }) {
  useLanguage();
  const { rides, curves, reload } = useSavedRides();
  const [open, setOpen] = useState<RideRecord | null>(null);
  const [isBusy, setBusy] = useState(false);
  const listY = useRef(0);
  useLayoutEffect(() => {
    scrollTo({ top: open ? 0 : listY.current, behavior: "instant" });
  }, [open]);

  const openRide = async (id: string) => {
    if (isBusy) return;
    setBusy(true);
    const ride = await loadSavedRide(id);
    setBusy(false);
    if (!ride) return;
    listY.current = scrollY;
    setOpen(ride);
  };
  const close = () => setOpen(null);
  const remove = async ({ id }: RideRecord) => {
    await deleteSavedRide(id);
    void dropPowerCurve(id);
    // While a slow disk deleted the ride, the rider may have opened another one.
    setOpen((shown) => (shown?.id === id ? null : shown));
    reload();
  };
  return (
    // The navigation remembers the focus by the screen's class. With a class of its own, each evaluation begins at the
    // top.
    <main className={`app history${open ? ` ride-${open.id}` : ""}`}>
      <AppBackdrop />
      {/* A new bar for each ride, so that the focus goes back from it to the ride in the list. */}
      <TopBar
        key={open?.id}
        title={translate(open ? "Auswertung" : "Verlauf")}
        onBack={open ? close : onExit}
        startsOnBack={open !== null}
      />
      {/* The list is only hidden, so that it is unchanged when the rider comes back. */}
      <Activity mode={open ? "hidden" : "visible"}>
        {rides === null ? (
          <p role="status">{translate("Lade Fahrten ...")}</p>
        ) : rides.length === 0 ? (
          <NoRides />
        ) : (
          <>
            <HistoryHero rides={rides} />
            <div className="history-columns">
              <div>
                <PeriodOverview rides={rides} curves={curves} />
                <PersonalBests rides={rides} curves={curves} />
              </div>
              <RideList rides={rides} isBusy={isBusy} onOpen={(id) => void openRide(id)} />
            </div>
          </>
        )}
      </Activity>
      {open && <OpenRide ride={open} onClose={close} onDelete={() => remove(open)} />}
    </main>
  );
}

function OpenRide({
  ride,
  onClose,
  onDelete,
}: {
  ride: RideRecord;
  onClose: () => void;
  onDelete: () => Promise<void>;
}) {
  const { ftpW } = useSettings();
  useBackToClose(onClose);
  return <RideDetail ride={ride} ftpW={ftpW} onDelete={onDelete} />;
}

function HistoryHero({ rides }: { rides: readonly RideMeta[] }) {
  const sum = (valueOf: (ride: RideMeta) => number) => rides.reduce((total, ride) => total + valueOf(ride), 0);
  return (
    <ScreenHero
      compact
      img={screenPictureUrl("verlauf")}
      position="50% 82%"
      title={rideCountText(rides.length)}
      kicker={translateFormat("Seit {d}", {
        d: formatDateTime(Math.min(...rides.map(({ startedAt }) => startedAt)), false),
      })}
      sub={`${formatHoursMinutes(sum(({ durationS }) => durationS))} · ${formatKm(sum(({ distanceM }) => distanceM))} km`}
    />
  );
}

function NoRides() {
  return (
    <EmptyState
      picture="hinweise/verlauf-leer"
      alt={translate("Leere Straße bis zum Horizont")}
      title={translate("Noch keine Fahrten")}
    >
      <p>
        {translate(
          "Fahrten ab einer Minute werden hier gespeichert. Starte ein Training, ein Spiel oder fahre in der Radwelt.",
        )}
      </p>
    </EmptyState>
  );
}
