import { translate } from "../../i18n/translate";

/** Downloads the desktop program, where this deployment offers it. */
export function WindowsAppLink({ primary = false }: { primary?: boolean }) {
  const address: string | undefined = import.meta.env.VITE_WINDOWS_SETUP;
  return address ? (
    <a className={primary ? "btn primary" : "btn"} href={address} download="">
      {translate("Windows-App laden")}
    </a>
  ) : null;
}
