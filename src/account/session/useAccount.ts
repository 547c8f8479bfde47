import { useSyncExternalStore } from "react";
import { getAccountState, onAccountState } from "./accountSession";
import type { AccountState } from "./accountState";

export function useAccount(): AccountState {
  return useSyncExternalStore(onAccountState, getAccountState);
}
