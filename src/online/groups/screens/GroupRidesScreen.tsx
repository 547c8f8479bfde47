import { useCallback, useEffect, useLayoutEffect, useRef, useState } from "react";
import { translate, type TextKey } from "../../../i18n/translate";
import { loadWorldSelection, type WorldSelection } from "../../../ride/session/worldSelection";
import { RideView } from "../../../ride/view/RideView";
import { useLandAhead, useRidesReady } from "../../../ride/view/useRidesReady";
import type { SessionParts } from "../../../ride/view/useRideSession";
import { AppBackdrop } from "../../../ui/AppBackdrop";
import { TopBar } from "../../../ui/TopBar";
import { routeEntryById } from "../../../world/routes/catalog";
import {
  groupServerOffset,
  groupServiceUsable,
  listRides,
  registerGroupMember,
  type GroupResult,
} from "../client/groupCalls";
import { finishToken, groupStore, mergeJoinedRides, updateGroupStore } from "../client/groupStore";
import type { EventRideInfo } from "../event/eventRide";
import { onPendingLink, takePendingLink, type AppLink } from "../links";
import { keepOpenRide } from "../openRide";
import { groupRoomId, type GroupRide } from "../protocol/rides";
import { rideTitle } from "../rideTexts";
import { AddFriendView, JoinByCodeView } from "./CodeViews";
import { CreateRideForm } from "./CreateRideForm";
import { GroupListView } from "./GroupListView";
import { CreateRideHero, GroupOfflineCard } from "./GroupOffline";
import { useGroupStore, useRiderName, useScreenNavigation } from "./groupHooks";
import { groupErrorText } from "./groupTexts";
import { RideKinds, type GoToRides } from "./RideKinds";
import { RideRoomView } from "./RideRoomView";
import "./groups.css";

type View = { name: "list" | "create" | "join" | "friend"; code?: string } | { name: "ride"; code: string };

const titles: Readonly<Record<View["name"], TextKey>> = {
  create: "Neue Gruppenfahrt",
  ride: "Gruppenfahrt",
  join: "Code eingeben",
  friend: "Freund hinzufügen",
  list: "Gruppenfahrten",
};
const noteMs = 3500;
const retryMs = 10_000;
const usualBots = 2;

const viewOf = ({ kind, code }: AppLink): View => (kind === "ride" ? { name: "ride", code } : { name: "friend", code });

/** What the world needs to know of a planned ride. */
export function rideOf(ride: GroupRide): { sel: WorldSelection; event: EventRideInfo } | undefined {
  const route = routeEntryById(ride.route);
  if (!route) return undefined;
  const bots = ride.bots ?? (ride.riders.length > 1 ? 0 : usualBots);
  return {
    sel: {
      ...loadWorldSelection(),
      routeId: route.id,
      laps: route.loop ? ride.laps : 1,
      bots,
      ghost: false,
      rings: false,
    },
    event: {
      id: groupRoomId(ride.code),
      title: rideTitle(ride.title),
      kind: "group",
      startAt: ride.start,
      wkg: ride.pace.m === "w" ? [ride.pace.lo, ride.pace.hi] : null,
      together: ride.pace.m === "t",
      riders: ride.riders.map(({ n }) => n),
      token: finishToken(ride.start),
      offsetMs: groupServerOffset(),
    },
  };
}

/** Rides that friends arrange. `parts` are for tests. */
export function GroupRidesScreen({ onExit, go, parts }: { onExit: () => void; go?: GoToRides; parts?: SessionParts }) {
  useRidesReady();
  const [view, setView] = useState<View>(() => {
    const link = takePendingLink();
    return link ? viewOf(link) : { name: "list" };
  });
  const [note, showNote] = useNote();
  const [ridden, setRidden] = useState<ReturnType<typeof rideOf>>();
  const { status, rides, refresh } = useRides(view.name === "list" && !ridden, !ridden, showNote);
  const toList = useCallback(() => setView({ name: "list" }), []);
  const openCode = view.name === "ride" ? view.code : null;
  const joined = useGroupStore().rides.find(({ code }) => code === openCode);
  useLandAhead(joined && !ridden ? routeEntryById(joined.route) : undefined);
  useEffect(() => {
    keepOpenRide(openCode);
    return () => keepOpenRide(null);
  }, [openCode]);
  useEffect(
    () =>
      onPendingLink(() => {
        const link = takePendingLink();
        if (link) setView(viewOf(link));
      }),
    [],
  );
  useLayoutEffect(() => {
    scrollTo({ top: 0, behavior: "instant" });
  }, [view]);
  useScreenNavigation(
    ridden ? null : `${view.name}${status === "offline"}`,
    ".gr-main :is(.gr-first, button:enabled)",
    () => (view.name === "list" ? onExit() : toList()),
  );

  if (ridden) return <RideView {...ridden} parts={parts} onLeave={() => setRidden(undefined)} />;
  const isUsable = groupServiceUsable();
  const isAway = !isUsable || status === "offline";
  return (
    <div className="app groups">
      <AppBackdrop />
      <TopBar title={translate(titles[view.name])} onBack={view.name === "list" ? onExit : toList} />
      {view.name === "list" && go && <RideKinds shown="groups" go={go} />}
      <main className={view.name === "list" || view.name === "ride" || isAway ? "gr-main" : "gr-main gr-narrow"}>
        <p className="gr-note" role="status">
          {note}
        </p>
        {isAway ? (
          <>
            <CreateRideHero />
            <GroupOfflineCard onRetry={isUsable ? () => void refresh() : undefined} />
          </>
        ) : (
          <>
            {view.name === "list" && (
              <GroupListView
                rides={rides}
                isLoading={status === "wait"}
                onOpen={(code) => setView({ name: "ride", code })}
                onView={(name) => setView({ name })}
                onNote={showNote}
              />
            )}
            {view.name === "create" && (
              <CreateRideForm
                onCreated={({ code }) => setView({ name: "ride", code })}
                onCancel={toList}
                onNote={showNote}
              />
            )}
            {view.name === "ride" && (
              <RideRoomView
                key={view.code}
                code={view.code}
                onList={toList}
                onNote={showNote}
                onStart={(ride) => setRidden(rideOf(ride))}
              />
            )}
            {view.name === "join" && <JoinByCodeView onOpen={(code) => setView({ name: "ride", code })} />}
            {view.name === "friend" && (
              <AddFriendView key={view.code} code={view.code} onNote={showNote} onDone={toList} />
            )}
          </>
        )}
      </main>
    </div>
  );
}

function useNote(): [note: string, show: (text: string) => void] {
  const [note, setNote] = useState("");
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);
  const show = useCallback((text: string) => {
    clearTimeout(timer.current);
    setNote(text);
    timer.current = setTimeout(() => setNote(""), noteMs);
  }, []);
  return [note, show];
}

/** The list as the service has it, read anew whenever it is shown, and again and again while the service is away. */
function useRides(isListed: boolean, isActive: boolean, onNote: (text: string) => void) {
  const [status, setStatus] = useState<"wait" | "ok" | "offline">("wait");
  const [rides, setRides] = useState<readonly GroupRide[]>([]);
  const name = useRiderName();
  const asked = useRef(0);

  const refresh = useCallback(async () => {
    if (!groupServiceUsable()) return;
    const ask = ++asked.current;
    const conclude = (result: GroupResult<unknown>) => {
      if (result.ok || result.error !== "offline") setStatus("ok");
      // Only the latest request may report a lost connection: a newer answer may have come meanwhile, or the rider has
      // opened a ride, which a slow line is no reason to take away.
      else if (ask === asked.current) setStatus("offline");
    };
    const { key } = groupStore();
    const me = await registerGroupMember(key, name);
    if (!me.ok) {
      conclude(me);
      if (me.error !== "offline") onNote(groupErrorText(me.error));
      return;
    }
    const { code, friends, rides: known } = groupStore();
    if (code !== me.value.code) updateGroupStore({ code: me.value.code });
    const list = await listRides(
      key,
      friends.map((friend) => friend.code),
    );
    conclude(list);
    if (!list.ok) return;
    setRides(list.value);
    updateGroupStore({ rides: mergeJoinedRides(known, list.value, true) });
  }, [name, onNote]);

  // Also asks under a new name, which friends then learn at once.
  useEffect(() => {
    asked.current++;
    const timer = isListed ? setTimeout(() => void refresh()) : undefined;
    return () => clearTimeout(timer);
  }, [isListed, refresh]);
  useEffect(() => {
    if (status !== "offline" || !isActive) return undefined;
    const again = () => void refresh();
    const timer = setInterval(again, retryMs);
    addEventListener("online", again);
    return () => {
      clearInterval(timer);
      removeEventListener("online", again);
    };
  }, [status, isActive, refresh]);
  return { status, rides, refresh };
}
