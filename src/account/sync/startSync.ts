import { Disposer } from "../../core/disposer";
import type { Unsubscribe } from "../../core/emitter";
import type { TextStore } from "../../core/storage";
import type { AccountClient } from "../client/accountClient";
import { resultOf, type ApiResult } from "../client/results";
import type { createAccountSession } from "../session/accountSession";
import { SyncDocument, type SyncSource } from "./syncDocument";
import { SyncMarks } from "./syncMarks";
import { SyncScheduler } from "./syncScheduler";

export interface SyncParts<Values extends readonly unknown[]> {
  /** Documents to sync, in the order in which they are exchanged. Each has values of its own type. */
  sources: { [I in keyof Values]: SyncSource<Values[I]> };
  client: Pick<AccountClient, "getData" | "putData">;
  session: Pick<
    ReturnType<typeof createAccountSession>,
    "getAccountState" | "onAccountState" | "onOnlineSignIn" | "setSyncFlush"
  >;
  store: Pick<TextStore, "get" | "set">;
  onConnected: (listener: () => void) => Unsubscribe;
}

/** Keeps these documents alike on all devices of the signed-in rider, until the returned function is called. */
export function startSync<Values extends readonly unknown[]>({
  sources,
  client,
  session,
  store,
  onConnected,
}: SyncParts<Values>): Unsubscribe {
  const installed = new Disposer();
  const isOnline = () => !session.getAccountState().offline;
  const marks = new SyncMarks(store);
  let isOver = false;
  // After the end, an exchange that still runs gets no further: the next sync may have begun, with marks of its own.
  const untilOver = async (ask: () => Promise<ApiResult>) => {
    const result = isOver ? null : await ask();
    return result && !isOver ? result : resultOf(null);
  };
  const ownClient: typeof client = {
    getData: (key) => untilOver(() => client.getData(key)),
    putData: (key, baseRev, value) => untilOver(() => client.putData(key, baseRev, value)),
  };
  const documents = sources.map((source) => new SyncDocument(source, ownClient, marks));
  const scheduler = new SyncScheduler(documents, isOnline);
  installed.defer(() => {
    isOver = true;
    scheduler.stop();
  });
  for (const { onChange } of sources) {
    installed.defer(
      onChange(() => {
        marks.save();
        if (isOnline()) scheduler.schedule();
      }),
    );
  }
  const isConfirmed = () => session.getAccountState().me?.emailVerified === true;
  let wasConfirmed = isConfirmed();
  installed.defer(
    session.onAccountState(() => {
      if (wasConfirmed || !isConfirmed()) return;
      wasConfirmed = true;
      for (const document of documents) document.forgetRefusal();
      scheduler.schedule();
    }),
  );
  installed.defer(session.onOnlineSignIn(() => void scheduler.pullAll()));
  installed.defer(
    onConnected(() => {
      if (isOnline()) void scheduler.pushAll();
    }),
  );
  session.setSyncFlush(() => scheduler.flush());
  installed.defer(() => session.setSyncFlush(null));
  if (isOnline()) void scheduler.pullAll();
  return () => installed.dispose();
}
