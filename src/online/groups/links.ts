import { Emitter, type Unsubscribe } from "../../core/emitter";

/** Somebody's invitation to a group ride or to be friends, opened as a link. */
export type AppLink = { kind: "ride" | "friend"; code: string };

let pending: AppLink | undefined;
const onLink = new Emitter<AppLink>();

/** Waits here until the groups screen takes it: the rider may have to sign in first. */
export function setPendingLink(link: AppLink | undefined): void {
  if (!link) return;
  pending = link;
  onLink.emit(link);
}

export const hasPendingLink = (): boolean => pending !== undefined;

export function takePendingLink(): AppLink | undefined {
  const link = pending;
  pending = undefined;
  return link;
}

export function onPendingLink(listener: (link: AppLink) => void): Unsubscribe {
  return onLink.on(listener);
}
