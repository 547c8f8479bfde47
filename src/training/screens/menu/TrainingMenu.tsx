import { NoTrainerBanner } from "../../../devices/NoTrainerBanner";
import { translate, translateFormat } from "../../../i18n/translate";
import { illustrationUrl, screenPictureUrl } from "../../../ui/illustrations";
import { Section } from "../../../ui/Section";
import { workoutLibrary } from "../../workouts/library";
import { ModeTile, SmallModeTile } from "./ModeTiles";
import { OwnValues } from "./OwnValues";
import type { Go } from "./trainingView";

/** Every way to train, and the rider's own values, on which all targets are based. */
export function TrainingMenu({ go }: { go: Go }) {
  return (
    <>
      <NoTrainerBanner />
      <Section id="training-rides" title={translate("Trainieren")}>
        <div className="mode-tiles">
          <ModeTile
            first
            tone="accent"
            icon="workouts"
            img={screenPictureUrl("training")}
            tag={translate("Geführt")}
            title={translate("Workouts")}
            sub={translateFormat("{n} Einheiten von locker bis Vollgas, dazu Zone halten.", {
              n: workoutLibrary.length,
            })}
            onPress={() => go({ v: "library" })}
          />
          <ModeTile
            tone="teal"
            icon="free"
            img={screenPictureUrl("radwelt")}
            tag={translate("Du schaltest")}
            title={translate("Freie Fahrt")}
            sub={translate("Virtuell schalten, Steigung selbst wählen.")}
            onPress={() => go({ v: "ride", mode: "free" })}
          />
          <ModeTile
            tone="violet"
            icon="erg"
            img={illustrationUrl("einstellungen/trainer")}
            tag={translate("Feste Watt")}
            title={translate("ERG-Fahrt")}
            sub={translate("Feste Wattzahl, der Trainer hält sie für dich.")}
            onPress={() => go({ v: "ride", mode: "erg" })}
          />
        </div>
      </Section>
      <Section id="training-tests" title={translate("Puls und Tests")}>
        <div className="mode-tiles">
          <SmallModeTile
            tone="red"
            icon="hr"
            tag={translate("Puls regelt")}
            title={translate("Pulstraining")}
            sub={translate("Die App passt die Leistung an deinen Zielpuls an.")}
            onPress={() => go({ v: "hr" })}
          />
          <SmallModeTile
            tone="gold"
            icon="ramp"
            tag={translate("FTP-Test")}
            title={translate("Rampentest")}
            sub={translate("Jede Minute etwas schwerer, bis es nicht mehr geht.")}
            onPress={() => go({ v: "ride", mode: "ramp" })}
          />
          <SmallModeTile
            tone="gold"
            icon="ftp20"
            tag={translate("FTP-Test")}
            title={translate("20 Minuten")}
            sub={translate("Aufwärmen, dann 20 Minuten gleichmäßig so stark wie möglich.")}
            onPress={() => go({ v: "ride", mode: "ftp20" })}
          />
        </div>
      </Section>
      <OwnValues />
      <p className="note">
        {translate("Training auf eigene Verantwortung. Bei Schwindel oder Schmerzen sofort aufhören.")}
      </p>
    </>
  );
}
