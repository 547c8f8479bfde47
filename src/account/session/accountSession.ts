import {
  adoptAccount,
  currentAccountId,
  deleteAccountDb,
  onDeletedElsewhere,
  wipeAccountData,
} from "../../core/accountStorage";
import { Disposer } from "../../core/disposer";
import { Emitter, type Unsubscribe } from "../../core/emitter";
import { sleep } from "../../core/sleep";
import { pageStore, type TextStore } from "../../core/storage";
import type { AccountClient } from "../client/accountClient";
import type { AccountUser } from "../client/accountUser";
import type { AccountErrorCode } from "../client/errors";
import { readLastOnline, writeLastOnline } from "../client/lastOnline";
import type { ApiResult } from "../client/results";
import { sessionDecision, type AccountState, type Entry } from "./accountState";
import { onConnected } from "./connection";
import { accountClient } from "./programClient";

export interface AccountSessionParts {
  client: AccountClient;
  store: Pick<TextStore, "get" | "set">;
  /** Each account's own data on this device. */
  accounts: {
    currentId(): string | null;
    adopt(accountId: string): { changed: boolean };
    wipe(accountId: string): void;
    deleteDb(accountId: string): Promise<void>;
    onDeletedElsewhere(listener: (accountId: string) => void): Unsubscribe;
  };
  reloadApp: () => void;
  onConnected: (listener: () => void) => Unsubscribe;
}

/**
 * Storage key for the id of the account that has signed out. As long as the service hasn't heard of the sign-out, the
 * browser's cookie may still hold its session.
 */
const signedOutKey = "tarnwell.konto.abmeldung.v1";

/** Decides once per page whether the rider is signed in, and keeps that up to date. */
export function createAccountSession({ client, store, accounts, reloadApp, onConnected }: AccountSessionParts) {
  let state: AccountState = { phase: "checking", me: null, reason: "none", offline: false, expired: false };
  const stateChanged = new Emitter<AccountState>();
  const signedInOnline = new Emitter();
  let syncFlush: (() => Promise<unknown>) | null = null;
  let isStarted = false;

  // An open page holds one rider's data and must never go on with somebody else's session.
  client.accepts = (user) => state.phase !== "in" || state.me?.id === user.id;

  function setAccountState(fields: Partial<AccountState>): void {
    state = { ...state, ...fields };
    stateChanged.emit(state);
  }

  const isIn = () => state.phase === "in";
  const remember = (me: AccountUser) => writeLastOnline(store, { me, onlineAt: client.now() });

  async function startAccountSession(): Promise<void> {
    if (isStarted) return;
    isStarted = true;
    client.session.on((me) => {
      if (!isIn()) return;
      remember(me);
      setAccountState({ me });
    });
    client.lost.on(() => {
      if (isIn()) setAccountState({ expired: true, offline: true });
    });
    // Another tab has deleted the account. This one may have written something since, so it clears up as well.
    accounts.onDeletedElsewhere((accountId) => void removeData(accountId));

    const last = readLastOnline(store);
    const outcome = await client.refresh();
    const decision = sessionDecision(outcome, client.me, last, client.now());
    if (decision.kind === "signin") {
      if (outcome === "auth") writeLastOnline(store, null);
      return setAccountState({ phase: "signin", reason: decision.reason });
    }
    if (decision.me.id === store.get(signedOutKey)) {
      await endSession();
      return setAccountState({ phase: "signin" });
    }
    enterSignedIn(decision);
    if (decision.kind === "offline") recheckOffline();
  }

  function enterSignedIn({ kind, me, onlineAt }: Entry): void {
    const { changed } = accounts.adopt(me.id);
    writeLastOnline(store, { me, onlineAt });
    // The page must load again, because every store has already read the other account's data.
    if (changed) return reloadApp();
    const offline = kind === "offline";
    setAccountState({ phase: "in", me, offline, reason: "none", expired: false });
    if (!offline) signedInOnline.emit();
  }

  /** While the rider is offline, refreshes the session every five minutes, and as soon as there is a connection. */
  function recheckOffline(): void {
    const waiting = new Disposer();
    const isOver = () => !state.offline || state.expired;
    const check = async () => {
      const outcome = isOver() ? null : await client.refresh();
      // Two checks can wait for the same refresh: the first one has dealt with it.
      if (isOver()) return waiting.dispose();
      if (outcome === "auth") setAccountState({ expired: true });
      if (outcome === "ok") setAccountState({ offline: false });
      if (isOver()) waiting.dispose();
      if (outcome === "ok") signedInOnline.emit();
    };
    const timer = setInterval(() => void check(), 5 * 60_000);
    waiting.defer(() => clearInterval(timer));
    waiting.defer(onConnected(() => void check()));
  }

  /** Enters the program after a sign-in or registration. Returns the error's code, null when the rider is signed in. */
  async function enterByHand(asked: Promise<ApiResult<AccountUser>>): Promise<AccountErrorCode | null> {
    const result = await asked;
    if (!result.ok) return result.error;
    store.set(signedOutKey, null);
    enterSignedIn({ kind: "online", me: result.data, onlineAt: client.now() });
    return null;
  }

  async function endSession(): Promise<void> {
    await client.logout();
    writeLastOnline(store, null);
  }

  async function signOut(): Promise<void> {
    // Stored at once: on a slow line, the rest takes longer than some riders keep the page open.
    store.set(signedOutKey, state.me?.id ?? null);
    if (syncFlush && !state.offline) await Promise.race([syncFlush().catch(() => {}), sleep(4000)]);
    await endSession();
    reloadApp();
  }

  /** Leads to the sign-in when a session has expired. */
  async function signInAgain(): Promise<void> {
    await client.forget();
    writeLastOnline(store, null);
    reloadApp();
  }

  /** Returns the error's code, null when account and data are gone. */
  async function deleteAccountAndData(password: string): Promise<AccountErrorCode | null> {
    const accountId = accounts.currentId();
    const result = await client.deleteAccount(password);
    if (!result.ok) return result.error;
    await removeData(accountId);
    return null;
  }

  async function removeData(accountId: string | null): Promise<void> {
    syncFlush = null;
    writeLastOnline(store, null);
    if (accountId !== null) {
      // In this order, so that nobody opens the database again once it is deleted.
      accounts.wipe(accountId);
      await accounts.deleteDb(accountId);
    }
    reloadApp();
  }

  return {
    startAccountSession,
    getAccountState: () => state,
    onAccountState: (listener: (state: AccountState) => void): Unsubscribe => stateChanged.on(listener),
    setAccountState,
    whenSignedIn: () =>
      new Promise<void>((resolve) => {
        if (isIn()) return resolve();
        const stop = stateChanged.on(() => {
          if (isIn()) {
            stop();
            resolve();
          }
        });
      }),
    /** Called each time the rider becomes signed in and online. */
    onOnlineSignIn: (listener: () => void): Unsubscribe => signedInOnline.on(listener),
    signIn: (email: string, password: string) => enterByHand(client.login(email, password)),
    registerAccount: (email: string, password: string, name: string, lang: "de" | "en") =>
      enterByHand(client.register(email, password, name, lang)),
    signOut,
    signInAgain,
    renameAccount: (name: string) => client.rename(name),
    changeAccountPassword: (oldPassword: string, newPassword: string) =>
      client.changePassword(oldPassword, newPassword),
    deleteAccountAndData,
    /** `flush` sends what the service doesn't know yet. `signOut` waits up to 4 s for it. */
    setSyncFlush: (flush: (() => Promise<unknown>) | null) => {
      syncFlush = flush;
    },
    reloadApp,
  };
}

/** The one session of the running program; tests create others. */
export const {
  startAccountSession,
  getAccountState,
  onAccountState,
  setAccountState,
  whenSignedIn,
  onOnlineSignIn,
  signIn,
  registerAccount,
  signOut,
  signInAgain,
  renameAccount,
  changeAccountPassword,
  deleteAccountAndData,
  setSyncFlush,
  reloadApp,
} = createAccountSession({
  client: accountClient,
  store: pageStore,
  accounts: {
    currentId: currentAccountId,
    adopt: adoptAccount,
    wipe: wipeAccountData,
    deleteDb: deleteAccountDb,
    onDeletedElsewhere,
  },
  reloadApp: () => location.reload(),
  onConnected,
});
