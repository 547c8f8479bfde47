import { currentLanguage, translate, type TextKey } from "../../i18n/translate";
import { siteUrl } from "../session/siteUrl";

const pages = {
  Datenschutz: () => "/datenschutz",
  Impressum: () => "/impressum",
  Nutzungsbedingungen: () => (currentLanguage() === "en" ? "/en/terms" : "/nutzungsbedingungen"),
} satisfies Partial<Record<TextKey, () => string>>;

/** Link to a page of the website. It opens in a new tab, so that the program goes on. */
export function SiteLink({ to }: { to: keyof typeof pages }) {
  return (
    <a href={siteUrl(pages[to]())} target="_blank" rel="noopener noreferrer">
      {translate(to)}
    </a>
  );
}
