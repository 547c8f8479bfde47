import { useSyncExternalStore } from "react";
import { pageFocus, type PageFocus } from "../navigation/focus";

const listen = (notify: () => void) => pageFocus.onChange.on(notify);

/** Re-renders the component only when the value that `read` returns has changed. */
export const usePageFocus = <T>(read: (focus: PageFocus) => T): T =>
  useSyncExternalStore(listen, () => read(pageFocus));
