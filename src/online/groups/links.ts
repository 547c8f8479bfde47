import { Share } from "@capacitor/share";
import { siteUrl } from "../../account/session/siteUrl";
import { Emitter, type Unsubscribe } from "../../core/emitter";
import { isNative, programUrl } from "../../core/platform";
import { onProgramLink } from "../../core/programLinks";
import { tabStore } from "../../core/storage";
import { translate, type TextKey } from "../../i18n/translate";
import { leftOpenRide } from "./openRide";
import { normaliseInviteCode } from "./protocol/rides";

/** Somebody's invitation to a group ride or to be friends, opened as a link. */
export type AppLink = { kind: "ride" | "friend"; code: string };

const longestLink = 300;
const tail = "([A-Za-z0-9-]{6,12})/?(?:[?#].*)?$";
const kinds: Readonly<Record<string, AppLink["kind"]>> = { group: "ride", g: "ride", friend: "friend", f: "friend" };
const forms = [
  new RegExp(`^tarnwell://(group|friend)/${tail}`, "s"),
  new RegExp(`^(?:https?://[^\\s/]+)?/(g|f)/${tail}`, "s"),
  /#(g|f)=([A-Za-z0-9-]{6,12})$/,
];

export function parseAppLink(text: unknown): AppLink | undefined {
  if (typeof text !== "string" || text.length > longestLink) return undefined;
  for (const form of forms) {
    const [, kind, typed] = form.exec(text) ?? [];
    if (!kind) continue;
    const code = normaliseInviteCode(typed);
    return code === undefined ? undefined : { kind: kinds[kind], code };
  }
  return undefined;
}

const waitingKey = "tarnwell.link.v1";
let pending: AppLink | undefined;
const onLink = new Emitter<AppLink>();

/** Keeps the waiting link, also beyond the reload that comes when another account signs in. */
function keepWaiting(link: AppLink | undefined): void {
  pending = link;
  tabStore.set(waitingKey, link ? `#${link.kind === "ride" ? "g" : "f"}=${link.code}` : null);
}

/** Keeps a link until the groups screen takes it, since the rider may have to sign in first. False without a link. */
function setPendingLink(link: AppLink | undefined): boolean {
  if (!link) return false;
  keepWaiting(link);
  onLink.emit(link);
  return true;
}

/** The waiting invitation, for whoever has to sign in before taking it. */
export const pendingLink = (): AppLink | undefined => pending;

/** The waiting invitation, or the ride that a reload interrupted. */
function waitingLink(): AppLink | undefined {
  const code = pending ? undefined : leftOpenRide();
  return code === undefined ? pending : { kind: "ride", code };
}

export const hasPendingLink = (): boolean => waitingLink() !== undefined;

export function takePendingLink(): AppLink | undefined {
  const link = waitingLink();
  keepWaiting(undefined);
  return link;
}

export function onPendingLink(listener: (link: AppLink) => void): Unsubscribe {
  return onLink.on(listener);
}

/** Reads the invitation that the page was opened with, and hears those that come later. */
export function installLinkListener(): void {
  if (typeof window === "undefined") return;
  const link = parseAppLink(location.pathname + location.hash);
  if (!link) {
    pending = parseAppLink(tabStore.get(waitingKey));
  } else {
    keepWaiting(link);
    // Takes the code out of the address. Otherwise, a reload would invite the rider again.
    history.replaceState(history.state, "", programUrl(""));
  }
  onProgramLink((text) => setPendingLink(parseAppLink(text)));
}

export const rideShareUrl = (code: string): string => siteUrl(`/g/${code}`);
export const friendShareUrl = (code: string): string => siteUrl(`/f/${code}`);

export type ShareOutcome = "shared" | "copied" | "failed";

type ShareSheet = Partial<Pick<Navigator, "share" | "canShare">>;

/** Share sheet of the Android app, whose page has none of its own. */
const phoneSheet: ShareSheet = {
  async share({ title, text, url } = {}) {
    await Share.share({ title, text, url }).catch((error: Error) => {
      throw error.message === "Share canceled" ? new DOMException(error.message, "AbortError") : error;
    });
  },
};

/**
 * Shares a link, or copies it where that isn't possible. `sheet` is empty where pages may not share, whatever the types
 * say.
 */
export async function shareLink(
  title: string,
  text: string,
  url: string,
  sheet: ShareSheet = isNative() ? phoneSheet : navigator,
): Promise<ShareOutcome> {
  const data = { title, text, url };
  try {
    if (sheet.share && (!sheet.canShare || sheet.canShare(data))) {
      await sheet.share(data);
      return "shared";
    }
  } catch (error) {
    if (error instanceof DOMException && error.name === "AbortError") return "failed";
  }
  return Promise.resolve()
    .then(() => navigator.clipboard.writeText(`${text} ${url}`))
    .then(
      () => "copied",
      () => "failed",
    );
}

const outcomes: Readonly<Record<ShareOutcome, TextKey>> = {
  copied: "Link kopiert",
  shared: "Geteilt",
  failed: "Teilen nicht möglich",
};
export const shareResultText = (outcome: ShareOutcome): string => translate(outcomes[outcome]);
