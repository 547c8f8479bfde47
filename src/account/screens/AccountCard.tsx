import { useState } from "react";
import { translate } from "../../i18n/translate";
import { signInAgain, signOut } from "../session/accountSession";
import { useAccount } from "../session/useAccount";
import { AccountLine, OfflineNote } from "./AccountLine";
import { AdminDashboard } from "./AdminDashboard";
import { ChangePasswordForm } from "./ChangePasswordForm";
import { DeleteAccountDialog } from "./DeleteAccountDialog";
import { NameForm } from "./NameForm";
import { SiteLink } from "./siteLinks";
import { useWork } from "./useWork";
import { VerifyNotice } from "./VerifyNotice";
import "./account.css";

/** Card with the signed-in rider's account and everything they can change about it. */
export function AccountCard() {
  const { me, offline: isOffline, expired } = useAccount();
  const work = useWork();
  const leaving = useWork();
  const [changing, setChanging] = useState<{ byKey: boolean } | null>(null);
  const [dialog, setDialog] = useState<"delete" | "admin" | null>(null);
  if (!me) return null;
  const closeDialog = () => setDialog(null);
  return (
    <div className="card account">
      <div className="account-head">
        <span className="avatar" aria-hidden="true">
          {/^./u.exec(me.name.trim())?.[0].toUpperCase() ?? "?"}
        </span>
        <div>
          <h4>{me.name}</h4>
          <p className="note">{me.email}</p>
        </div>
        {isOffline && !expired && (
          <span className="pill warn">
            <span className="dot" />
            {translate("Offline")}
          </span>
        )}
      </div>

      {expired ? (
        <div className="banner warn">
          <p role="status">
            {translate(
              "Deine Anmeldung ist abgelaufen. Bitte melde dich neu an, damit Erfolge und Einstellungen wieder abgeglichen werden.",
            )}
          </p>
          <button type="button" className="btn primary" onClick={() => void signInAgain()}>
            {translate("Neu anmelden")}
          </button>
        </div>
      ) : (
        isOffline && (
          <p className="note">
            {translate("Gerade ohne Verbindung. Änderungen werden abgeglichen, sobald du wieder online bist.")}
          </p>
        )
      )}
      {!me.emailVerified && <VerifyNotice sendsMails={me.mails !== false} isOffline={isOffline} work={work} />}

      <NameForm name={me.name} isOffline={isOffline} work={work} />
      {changing ? (
        <ChangePasswordForm {...changing} />
      ) : (
        <AccountLine label={translate("Passwort")} isOffline={isOffline}>
          <button
            type="button"
            className="btn"
            disabled={isOffline}
            onClick={({ detail }) => setChanging({ byKey: detail === 0 })}
          >
            {translate("Ändern")}
          </button>
        </AccountLine>
      )}
      {me.admin && (
        <AccountLine label={translate("Nutzer und Server")} isOffline={isOffline}>
          <button type="button" className="btn" disabled={isOffline} onClick={() => setDialog("admin")}>
            {translate("Verwaltung")}
          </button>
        </AccountLine>
      )}
      <AccountLine label={translate("Auf diesem Gerät")}>
        <button type="button" className="btn" onClick={() => void leaving.run(signOut)}>
          {translate(leaving.isBusy ? "Bitte warten ..." : "Abmelden")}
        </button>
      </AccountLine>

      <div className="row account-foot">
        <span className="note">
          <SiteLink to="Datenschutz" />
          {" · "}
          <SiteLink to="Nutzungsbedingungen" />
        </span>
        <span className="account-label">
          {isOffline && <OfflineNote />}
          <button type="button" className="btn ghost danger" disabled={isOffline} onClick={() => setDialog("delete")}>
            {translate("Konto löschen")}
          </button>
        </span>
      </div>
      {dialog === "delete" && <DeleteAccountDialog onCancel={closeDialog} />}
      {dialog === "admin" && <AdminDashboard onClose={closeDialog} />}
    </div>
  );
}
