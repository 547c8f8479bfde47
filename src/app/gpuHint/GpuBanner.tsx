import { useState } from "react";
import { translate, translateFormat } from "../../i18n/translate";
import { closeGpuHint, gpuBannerState, thisBrowser } from "../../world/quality/gpuHint";
import { cleanRendererName } from "../../world/quality/gpuName";
import { GpuGuide } from "./GpuGuide";
import { WindowsAppLink } from "./WindowsAppLink";

/**
 * Tells riders that their browser draws the ride world with the weaker of two graphics chips, and later whether the
 * guide has helped.
 */
export function GpuBanner({ browser = thisBrowser }) {
  const [state, setState] = useState(() => gpuBannerState(browser));
  const [isGuideOpen, setGuideOpen] = useState(false);
  if (!state) return null;
  const dismiss = () => {
    closeGpuHint();
    setState(undefined);
  };
  if (state === "done") {
    return (
      <div className="banner ok" role="status">
        <p>
          {translateFormat("Geschafft: Die Radwelt läuft jetzt auf {chip}.", {
            chip: cleanRendererName(browser.renderer),
          })}
        </p>
        <button type="button" className="btn primary" onClick={dismiss}>
          {translate("OK")}
        </button>
      </div>
    );
  }
  return (
    <>
      <div className="banner gpu-banner" role="status">
        <p>
          {state === "hint"
            ? translate(
                "Im Browser läuft die Radwelt auf dem sparsamen Grafikchip. Das lässt sich in Windows umstellen.",
              )
            : translate(
                "Die Radwelt läuft noch auf dem sparsamen Grafikchip. Vielleicht hat dein Computer keinen zweiten. Die Windows-App holt das Beste heraus.",
              )}
        </p>
        <div className="actions">
          {state === "hint" && (
            <button type="button" className="btn primary" onClick={() => setGuideOpen(true)}>
              {translate("Anleitung")}
            </button>
          )}
          <WindowsAppLink primary={state === "still"} />
          <button type="button" className="btn" onClick={dismiss}>
            {translate("Verstanden")}
          </button>
        </div>
      </div>
      {isGuideOpen && <GpuGuide browser={browser} onClose={() => setGuideOpen(false)} />}
    </>
  );
}
