import { sessionMs } from "../account/sessions";
import { keptForMs } from "../groups/keptFor";
import type { PageFacts } from "./fillPage";
import type { Operator } from "./operator";

const hourMs = 3_600_000;
const days = (ms: number) => String(Math.round(ms / (24 * hourMs)));

export interface Installation {
  operator?: Operator;
  /** Where riders reach the site, without a slash at its end. */
  site?: string;
  /** Whether riders can connect with Strava here. */
  strava?: boolean;
  /** Whether mails are sent, and not only written down here. */
  mails?: boolean;
  /** Whether the Windows program lies ready to be fetched. */
  setup?: boolean;
}

/** What pages say about this installation. The periods are those by which the service clears up. */
export function pageFacts({
  operator = {},
  site = "",
  strava = false,
  mails = false,
  setup = false,
}: Installation = {}): PageFacts {
  return {
    ...operator,
    site,
    strava: strava ? "yes" : "",
    mails: mails ? "yes" : "",
    setup: setup ? "yes" : "",
    sessionDays: days(sessionMs),
    rideDays: days(keptForMs.rides),
    memberDays: days(keptForMs.members),
    finishHours: String(keptForMs.finishes / hourMs),
    registrationHours: String(keptForMs.registrations / hourMs),
  };
}
