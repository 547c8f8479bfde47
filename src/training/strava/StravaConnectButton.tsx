import { useContext, useEffect, useState } from "react";
import { translate } from "../../i18n/translate";
import picture from "./art/verbinden-orange.svg";
import type { ConnectLink } from "./connect";
import { StravaContext } from "./useStrava";

/** Button that leads to Strava's page for linking an account. Renders nothing where that can't work. */
export function StravaConnectButton() {
  const strava = useContext(StravaContext);
  const [link, setLink] = useState<ConnectLink | null>(null);
  useEffect(() => {
    let isShown = true;
    void strava.prepareConnect().then((ready) => {
      if (isShown) setLink(ready);
    });
    return () => {
      isShown = false;
    };
  }, [strava]);
  if (!link) return null;
  return (
    <a
      className="strava-connect"
      href={link.url}
      target={strava.opensOutside ? "_blank" : undefined}
      rel="noopener noreferrer"
      aria-label={translate("Mit Strava verbinden")}
      onClick={() => strava.rememberAuth(link)}
    >
      <img src={picture} width={237} height={48} alt="" draggable={false} />
    </a>
  );
}
