import { useEffect, useState, useSyncExternalStore } from "react";
import { translate, translateFormat } from "../../../i18n/translate";
import { routeImageUrl } from "../../../ui/illustrations";
import { fetchFriend, fetchRide, groupServerNow } from "../client/groupCalls";
import { newGroupKey } from "../client/groupStore";
import { onPendingLink, pendingLink, type AppLink } from "../links";
import { ridePhase } from "../protocol/rides";
import { rideTitle, whenLabel } from "../rideTexts";
import { groupErrorText } from "./groupTexts";

export interface Invitation {
  title: string;
  facts: string[];
  picture?: string;
}

/**
 * What the waiting link invites to, for somebody who hasn't signed in yet: as much as the service tells whoever has the
 * code.
 */
export function useInvitation(): Invitation | null {
  const link = useSyncExternalStore(onPendingLink, pendingLink);
  const [told, setTold] = useState<{ link: AppLink; tell: () => Partial<Invitation> }>();
  useEffect(() => {
    if (!link) return undefined;
    let isOpen = true;
    void ask(link).then((tell) => {
      if (isOpen) setTold({ link, tell });
    });
    return () => {
      isOpen = false;
    };
  }, [link]);
  if (!link) return null;
  const text = translate(
    link.kind === "ride" ? "Zu einer gemeinsamen Fahrt." : "Verabredet euch zu gemeinsamen Fahrten.",
  );
  return { title: translate("Du bist eingeladen"), facts: [text], ...(told?.link === link && told.tell()) };
}

const titleOf = (name: string) => translateFormat("{name} lädt dich ein", { name });

/** Asks the service about the invitation. Returns a function, since the language of its texts may change afterwards. */
async function ask({ kind, code }: AppLink): Promise<() => Partial<Invitation>> {
  if (kind === "friend") {
    const reply = await fetchFriend(code);
    return () => (reply.ok ? { title: titleOf(reply.value.name) } : {});
  }
  // A key for this question only: nobody is known to the service before they have an account.
  const reply = await fetchRide(code, newGroupKey());
  if (!reply.ok) return () => (reply.error === "gone" ? { facts: [groupErrorText(reply.error)] } : {});
  const { org, title, start, route, laps } = reply.value;
  const tellWay = await way(route, laps).catch(() => undefined);
  return () => {
    const nowMs = groupServerNow();
    const facts = [rideTitle(title), whenLabel(start, nowMs), ...(tellWay?.() ?? [])];
    if (ridePhase(start, nowMs) === "over") facts.push(translate("Vorbei"));
    return { title: titleOf(org), facts, picture: routeImageUrl(route) };
  };
}

/** Name and length of the route. Routes are loaded late: the sign-in needs none, and tells the rest without them. */
async function way(id: string, laps: number): Promise<() => string[]> {
  const [{ routeEntryById }, { rideKm }] = await Promise.all([
    import("../../../world/routes/catalog"),
    import("../../../world/routes/routeFigures"),
  ]);
  const route = routeEntryById(id);
  return () => (route ? [route.name(), translateFormat("{km} km", { km: rideKm(route, route.loop ? laps : 1) })] : []);
}
