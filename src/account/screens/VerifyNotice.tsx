import { useEffect, useState } from "react";
import { translate } from "../../i18n/translate";
import { accountErrorText } from "../client/errors";
import { accountClient } from "../session/programClient";
import { OfflineNote } from "./AccountLine";
import { FormMessage, type FormNote } from "./FormMessage";
import type { Work } from "./useWork";

export function VerifyNotice({ isOffline, work }: { isOffline: boolean; work: Work }) {
  const [message, setMessage] = useState<FormNote | null>(null);
  // The link in the mail opens elsewhere, often on another device.
  useEffect(() => {
    if (isOffline) return undefined;
    const ask = () => void accountClient.fetchMe();
    ask();
    addEventListener("focus", ask);
    return () => removeEventListener("focus", ask);
  }, [isOffline]);
  const send = () => work.run(async () => {
    const result = await accountClient.sendVerifyMail();
    setMessage({ ok: result.ok, text: translate(result.ok ? "Mail ist unterwegs. Bitte schau auch im Spam-Ordner." : accountErrorText(result.error)) });
  });
  return (
    <div className="banner warn">
      <p>{translate("E-Mail noch nicht bestätigt. Den Link findest du in der Mail von Tarnwell.")}</p>
      <div className="row">
        <button type="button" className="btn" disabled={isOffline} aria-disabled={work.isBusy} onClick={() => void send()}>{translate("Mail erneut senden")}</button>
        {isOffline && <OfflineNote />}
      </div>
      <FormMessage msg={message} />
    </div>
  );
}
