import { translate } from "../../i18n/translate";
import { keyHintLabel, keyHints } from "./controls";
import "./controls.css";

interface Props {
  collect: boolean;
  erg: boolean;
  pad: boolean;
  keys: boolean;
}

export function ControlsTable({ collect, erg, pad: withPad, keys: withKeys }: Props) {
  return (
    <table className="rx-controls">
      <thead>
        <tr>
          <td />
          {withPad && <th scope="col">{translate("Controller")}</th>}
          {withKeys && <th scope="col">{translate("Tastatur")}</th>}
        </tr>
      </thead>
      <tbody>
        {keyHints({ collect, erg })
          .filter(({ pad, key }) => (withPad && pad) || (withKeys && key))
          .map(({ id, pad, key }) => (
            <tr key={id}>
              <th scope="row">{keyHintLabel(id)}</th>
              {withPad && (
                <td>
                  {pad && (
                    <kbd className={`rx-pad ${pad.style}`} data-pad={pad.glyph}>
                      {pad.glyph}
                    </kbd>
                  )}
                  {pad?.held && <small>{translate("halten")}</small>}
                </td>
              )}
              {withKeys && <td>{key && <kbd>{key}</kbd>}</td>}
            </tr>
          ))}
      </tbody>
    </table>
  );
}
