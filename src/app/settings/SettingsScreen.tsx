import type { FunctionComponent } from "react";
import { AccountCard } from "../../account/screens/AccountCard";
import { translate } from "../../i18n/translate";
import { AppBackdrop } from "../../ui/AppBackdrop";
import { Section } from "../../ui/Section";
import { TopBar } from "../../ui/TopBar";
import { useLanguage } from "../../ui/useLanguage";
import { DisplaySection } from "./DisplaySection";
import { InfoSection } from "./InfoSection";
import { JumpBar } from "./JumpBar";
import { OnlineSection } from "./OnlineSection";
import { RiderSection } from "./RiderSection";
import { RidingSection } from "./RidingSection";
import { settingsSections, type SettingsSectionId } from "./sections";
import { SoundSection } from "./SoundSection";
import { useActiveSection } from "./useActiveSection";
import "./settings.css";

const contents: Readonly<Record<SettingsSectionId, FunctionComponent>> = {
  konto: AccountCard,
  anzeige: DisplaySection,
  fahrer: RiderSection,
  fahren: RidingSection,
  klang: SoundSection,
  online: OnlineSection,
  info: InfoSection,
};

/** One long page on which every control acts at once: nothing waits to be saved. */
export function SettingsScreen({ onExit }: { onExit: () => void }) {
  useLanguage();
  const active = useActiveSection();
  return (
    <main className="app settings">
      <AppBackdrop />
      <div className="settings-header">
        <TopBar title={translate("Einstellungen")} onBack={onExit} />
        <JumpBar active={active} />
      </div>
      {settingsSections.map(({ id, title }) => {
        const Content = contents[id];
        return (
          <div key={id} id={`s-${id}`}>
            <Section id={`s-${id}-h`} title={translate(title)}>
              <Content />
            </Section>
          </div>
        );
      })}
    </main>
  );
}
