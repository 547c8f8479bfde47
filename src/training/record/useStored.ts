import { useEffect, useState } from "react";

/**
 * Whether a ride is on the disk, undefined until that is certain. The second value is for a later try that succeeded.
 */
export function useStored(saved: Promise<boolean> | undefined): [isStored: boolean | undefined, onStored: () => void] {
  const [known, setKnown] = useState<{ saved?: Promise<boolean>; isStored: boolean }>();
  useEffect(() => {
    let isShown = true;
    void saved?.then((isStored) => {
      if (isShown) setKnown({ saved, isStored });
    });
    return () => {
      isShown = false;
    };
  }, [saved]);
  return [known && known.saved === saved ? known.isStored : undefined, () => setKnown({ saved, isStored: true })];
}
