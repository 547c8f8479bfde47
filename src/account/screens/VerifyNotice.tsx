import { useEffect, useState } from "react";
import { translate } from "../../i18n/translate";
import { accountErrorText } from "../client/errors";
import { accountClient } from "../session/programClient";
import { OfflineNote } from "./AccountLine";
import { FormMessage, type FormNote } from "./FormMessage";
import type { Work } from "./useWork";

interface Props {
  /** Whether the service sends mails. Otherwise whoever runs it hands on the link. */
  sendsMails: boolean;
  isOffline: boolean;
  work: Work;
}

const mailTexts = {
  notice: "E-Mail noch nicht bestätigt. Den Link findest du in der Mail von Tarnwell.",
  ask: "Mail erneut senden",
  done: "Mail ist unterwegs. Bitte schau auch im Spam-Ordner.",
} as const;
const linkTexts = {
  notice: "E-Mail noch nicht bestätigt. Dieser Server verschickt keine Mails. Wer ihn betreibt, hat den Link für dich.",
  ask: "Neuen Link anfordern",
  done: "Ein neuer Link ist da. Wer den Server betreibt, hat ihn für dich.",
} as const;

export function VerifyNotice({ sendsMails, isOffline, work }: Props) {
  const texts = sendsMails ? mailTexts : linkTexts;
  const [message, setMessage] = useState<FormNote | null>(null);
  // Asks whether the address is confirmed: the link in the mail opens elsewhere, often on another device.
  useEffect(() => {
    if (isOffline) return undefined;
    const ask = () => void accountClient.fetchMe();
    ask();
    addEventListener("focus", ask);
    return () => removeEventListener("focus", ask);
  }, [isOffline]);
  const send = () =>
    work.run(async () => {
      const result = await accountClient.sendVerifyMail();
      setMessage({ ok: result.ok, text: translate(result.ok ? texts.done : accountErrorText(result.error)) });
    });
  return (
    <div className="banner warn">
      <p>{translate(texts.notice)}</p>
      <div className="row">
        <button
          type="button"
          className="btn"
          disabled={isOffline}
          aria-disabled={work.isBusy}
          onClick={() => void send()}
        >
          {translate(texts.ask)}
        </button>
        {isOffline && <OfflineNote />}
      </div>
      <FormMessage msg={message} />
    </div>
  );
}
