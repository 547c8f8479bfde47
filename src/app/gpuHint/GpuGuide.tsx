import { useEffect, useState } from "react";
import { translate, translateFormat } from "../../i18n/translate";
import { copyText } from "../../training/export/handOff";
import { Dialog } from "../../ui/Dialog";
import { browserProgram, rememberGuideStart, thisBrowser } from "../../world/quality/gpuHint";
import { WindowsAppLink } from "./WindowsAppLink";
import "./gpuHint.css";

/** How to give the browser the strong graphics chip. Only the rider can: no page may change Windows' settings. */
export function GpuGuide({ onClose, browser = thisBrowser }: { onClose: () => void; browser?: typeof thisBrowser }) {
  const [program] = useState(() => browserProgram(browser.agent));
  const name = program?.name ?? translate("deinen Browser");
  useEffect(() => rememberGuideStart(browser), [browser]);
  return (
    <Dialog title={translate("Starken Grafikchip nutzen")} className="gpu-guide" onClose={onClose}>
      <ol>
        <li>
          <p>{translate("Windows-Grafikeinstellungen öffnen.")}</p>
          <a className="btn primary" data-autofocus="" href="ms-settings:display-advancedgraphics">
            {translate("Einstellungen öffnen")}
          </a>
        </li>
        <li>
          <p>{translateFormat("Unter „Diese Liste durchsuchen“ {name} eingeben.", { name })}</p>
          {program?.file && <ProgramFile path={program.file} />}
        </li>
        <li>
          <p>{translateFormat("{name} aufklappen und „Hohe Leistung“ wählen.", { name })}</p>
        </li>
        <li>
          <p>{translateFormat("{name} ganz schließen und neu öffnen. Tarnwell prüft dann von selbst.", { name })}</p>
        </li>
      </ol>
      <p className="note">{translate("Geht es nicht? Die Windows-App nutzt den starken Chip automatisch.")}</p>
      <div className="actions">
        <WindowsAppLink />
        <button type="button" className="btn" onClick={onClose}>
          {translate("Schließen")}
        </button>
      </div>
    </Dialog>
  );
}

function ProgramFile({ path }: { path: string }) {
  const [isCopied, setCopied] = useState(false);
  const copy = async () => {
    if (await copyText(path)) setCopied(true);
  };
  return (
    <>
      <p className="note">{translate("Fehlt er: „Desktop-App hinzufügen“ und diese Datei wählen:")}</p>
      <div className="gpu-file">
        <code>{path}</code>
        <button type="button" className="btn" onClick={() => void copy()}>
          {isCopied ? translate("Kopiert") : translate("Kopieren")}
        </button>
      </div>
    </>
  );
}
