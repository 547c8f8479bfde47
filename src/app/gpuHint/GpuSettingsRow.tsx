import { useState } from "react";
import { translate } from "../../i18n/translate";
import { canSwitchGpu, thisBrowser } from "../../world/quality/gpuHint";
import { cleanRendererName } from "../../world/quality/gpuName";
import { SettingsRow } from "../settings/rows";
import { GpuGuide } from "./GpuGuide";
import { WindowsAppLink } from "./WindowsAppLink";

/** Names the graphics chip that draws the ride world, and offers help where it may be the weaker of two. */
export function GpuSettingsRow({ browser = thisBrowser }) {
  const [{ chip, canSwitch }] = useState(() => ({
    chip: cleanRendererName(browser.renderer),
    canSwitch: canSwitchGpu(browser),
  }));
  const [isGuideOpen, setGuideOpen] = useState(false);
  if (!chip) return null;
  const hint = canSwitch
    ? translate("Im Browser läuft die Radwelt auf dem sparsamen Grafikchip. Das lässt sich in Windows umstellen.")
    : undefined;
  return (
    <div className="gpu-row">
      <SettingsRow label={translate("Grafikchip")} hint={hint}>
        <span className="gpu-name">{chip}</span>
      </SettingsRow>
      {canSwitch && (
        <div className="actions">
          <button type="button" className="btn primary" onClick={() => setGuideOpen(true)}>
            {translate("Anleitung")}
          </button>
          <WindowsAppLink />
        </div>
      )}
      {isGuideOpen && <GpuGuide browser={browser} onClose={() => setGuideOpen(false)} />}
    </div>
  );
}
