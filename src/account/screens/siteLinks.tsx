import { currentLanguage, translate, type TextKey } from "../../i18n/translate";
import { accountBaseUrl } from "../client/serviceAddress";
import { accountPlatform } from "../session/programClient";

/** The site stands at the account service's address: on the web that is the program's own. */
function siteUrl(path: string): string {
  const service = accountBaseUrl(accountPlatform(), import.meta.env.VITE_ACCOUNT_SERVICE);
  return new URL(path, new URL(service, location.href)).href;
}

const pages = {
  "Datenschutz": () => "/datenschutz",
  "Impressum": () => "/impressum",
  "Nutzungsbedingungen": () => currentLanguage() === "en" ? "/en/terms" : "/nutzungsbedingungen",
} satisfies Partial<Record<TextKey, () => string>>;

/** Opens beside the program, which goes on. */
export function SiteLink({ to }: { to: keyof typeof pages }) {
  return <a href={siteUrl(pages[to]())} target="_blank" rel="noopener noreferrer">{translate(to)}</a>;
}
