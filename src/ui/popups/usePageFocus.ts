import { useSyncExternalStore } from "react";
import { pageFocus, type PageFocus } from "../navigation/focus";

const listen = (notify: () => void) => pageFocus.onChange.on(notify);

/** Draws the component anew only when what `read` gives is another value. */
export const usePageFocus = <T>(read: (focus: PageFocus) => T): T =>
  useSyncExternalStore(listen, () => read(pageFocus));
