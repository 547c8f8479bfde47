import { useState } from "react";
import { formatNumber } from "../../i18n/format";
import { translate, translateFormat } from "../../i18n/translate";
import { useTrainerHub } from "../../ui/useTrainerHub";
import { DeviceTile, DeviceTileButton } from "./DeviceTile";
import type { Finder } from "../useDeviceFinder";

interface Props {
  finder: Finder;
}

export function TrainerTile({ finder }: Props) {
  const hub = useTrainerHub();
  const { trainer, live } = hub;
  const onlyMeasures = trainer?.kind === "sensor" || trainer?.info.Steuerung === "nein";
  return (
    <DeviceTile
      kind="trainer"
      title={translate("Trainer")}
      state={hub.connState(trainer)}
      sub={trainer?.name ?? translate("Steuert den Widerstand")}
      value={trainer?.state === "connected" ? formatNumber(live.powerW) : undefined}
      unit="W"
      hint={
        onlyMeasures ? translate("Dieses Gerät misst nur. Den Widerstand stellst du am Trainer selbst ein.") : undefined
      }
    >
      <DeviceTileButton
        finder={finder}
        kind="trainer"
        primary
        onDisconnect={trainer ? () => hub.setTrainer(null) : undefined}
      />
    </DeviceTile>
  );
}

export function ControllerTile({ finder }: Props) {
  const hub = useTrainerHub();
  const { controllers, trainer } = hub;
  const count = controllers.length;
  const troubled = controllers.find(({ state }) => state !== "connected");
  return (
    <DeviceTile
      kind="controller"
      title={translate("Controller")}
      state={count === 0 ? "idle" : (troubled?.state ?? "connected")}
      sub={
        count === 0
          ? translate("Schalten, lenken, Menü bedienen")
          : translateFormat("{n} von 2 verbunden", { n: count })
      }
    >
      {count < 2 ? (
        <DeviceTileButton
          finder={finder}
          kind="controller"
          primary={trainer?.state === "connected"}
          label={count === 1 ? "Zweiten verbinden" : undefined}
        />
      ) : (
        <button type="button" className="btn" onClick={() => void hub.vibrateAll(500)}>
          {translate("Vibrieren")}
        </button>
      )}
    </DeviceTile>
  );
}

export function HeartRateTile({ finder }: Props) {
  const hub = useTrainerHub();
  const {
    heartRate: strap,
    live: { heartRateBpm: bpm },
  } = hub;
  return (
    <DeviceTile
      kind="hr"
      title={translate("Pulsgurt")}
      state={hub.connState(strap)}
      beats={bpm !== null}
      sub={strap?.name ?? translate("Optional. Ohne Gurt nutzt die App den Puls vom Trainer, falls vorhanden.")}
      value={bpm !== null ? formatNumber(bpm) : strap ? "-" : undefined}
      unit="bpm"
      hint={!strap && bpm !== null ? translate("Gerade kommt er vom Trainer.") : undefined}
    >
      <DeviceTileButton finder={finder} kind="hr" onDisconnect={strap ? () => hub.setHeartRate(null) : undefined} />
    </DeviceTile>
  );
}

export function CadenceTile({ finder }: Props) {
  const hub = useTrainerHub();
  const {
    trainer,
    cadenceSensor: sensor,
    live: { powerW, cadenceRpm, cadenceSource },
  } = hub;
  // The trainer on which the rider has pedalled: before the first watts, none reports a cadence.
  const [pedalled, setPedalled] = useState<typeof trainer>();
  if (powerW > 0 && pedalled !== trainer) setPedalled(trainer);
  const without =
    cadenceSource === "estimate" && pedalled === trainer
      ? translate(
          "Dein Trainer meldet keine Trittfrequenz. Die App schätzt sie aus Tempo und Übersetzung. Genauer wird es mit einem Trittsensor.",
        )
      : translate("Optional");
  return (
    <DeviceTile
      kind="cadence"
      title={translate("Trittsensor")}
      state={hub.connState(sensor)}
      sub={sensor?.name ?? without}
      value={!sensor ? undefined : cadenceSource === "sensor" ? formatNumber(cadenceRpm) : "-"}
      unit={translate("U/min")}
    >
      <DeviceTileButton
        finder={finder}
        kind="cadence"
        onDisconnect={sensor ? () => hub.setCadenceSensor(null) : undefined}
      />
    </DeviceTile>
  );
}
