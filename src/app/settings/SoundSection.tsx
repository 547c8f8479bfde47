import { useSyncExternalStore } from "react";
import { currentSoundSettings, onSoundSettings, soundSettingsStore } from "../../audio/soundSettings";
import { translate, translateFormat } from "../../i18n/translate";
import { SegmentedControl } from "../../ui/SegmentedControl";
import { changeSettings, useSettings } from "../../ui/useSettings";
import { SettingsCardHead, SettingsRow, SwitchRow } from "./rows";
import { volumeStep, volumeSteps } from "./volumeStep";

export const SoundSection = () => (
  <>
    <RideSoundCard />
    <MenuSoundCard />
  </>
);

function RideSoundCard() {
  const { fxVolume } = useSettings();
  const { ambient, rideMusic, cues, breath } = useSyncExternalStore(onSoundSettings, currentSoundSettings);
  return (
    <div className="card">
      <SettingsCardHead title={translate("In der Radwelt")} />
      <VolumeRow
        label={translate("Effekte")}
        value={fxVolume}
        onChange={(next) => changeSettings({ fxVolume: next })}
        hint={translate("Fahrgeräusche, Schalten, Jubel und Feuerwerk in der Radwelt.")}
      />
      <VolumeRow
        label={translate("Umgebung")}
        value={ambient}
        onChange={(next) => soundSettingsStore.set({ ambient: next })}
        hint={translate("Vögel, Wasser, Wetter und Stadt rund um die Strecke.")}
      />
      <VolumeRow
        label={translate("Musik in der Fahrt")}
        value={rideMusic}
        onChange={(next) => soundSettingsStore.set({ rideMusic: next })}
        hint={translate("Ruhige Musik beim Fahren. Bei Hinweisen wird sie kurz leiser.")}
      />
      <SwitchRow
        label={translate("Hinweistöne")}
        value={cues}
        onChange={(next) => soundSettingsStore.set({ cues: next })}
      />
      <SwitchRow
        label={translate("Atmen bei Anstrengung")}
        value={breath}
        onChange={(next) => soundSettingsStore.set({ breath: next })}
      />
    </div>
  );
}

function VolumeRow({
  label,
  hint,
  value,
  onChange,
}: {
  label: string;
  hint: string;
  value: number;
  onChange: (value: number) => void;
}) {
  const names = [translate("Aus"), translate("Leise"), translate("Mittel"), translate("Laut")];
  return (
    <SettingsRow label={label} hint={hint}>
      <SegmentedControl
        label={label}
        value={volumeStep(value)}
        onChange={(next) => onChange(Number(next))}
        options={volumeSteps.map((step, i) => ({ value: step, label: names[i] }))}
      />
    </SettingsRow>
  );
}

function MenuSoundCard() {
  const { music, musicVolume, introSound } = useSettings();
  return (
    <div className="card">
      <SettingsCardHead title={translate("In den Menüs")} />
      <SwitchRow label={translate("Musik")} value={music} onChange={(next) => changeSettings({ music: next })} />
      <SettingsRow
        label={translateFormat("Musiklautstärke {pct} %", { pct: Math.round(musicVolume * 100) })}
        hint={translate("Läuft in den Menüs. In der Radwelt und während eines Spiels pausiert sie.")}
      >
        <input
          type="range"
          aria-label={translate("Musiklautstärke")}
          min={0}
          max={1}
          step={0.05}
          value={musicVolume}
          disabled={!music}
          onChange={({ target }) => changeSettings({ musicVolume: Number(target.value) })}
        />
      </SettingsRow>
      <SwitchRow
        label={translate("Intro-Ton")}
        value={introSound}
        onChange={(next) => changeSettings({ introSound: next })}
      />
    </div>
  );
}
