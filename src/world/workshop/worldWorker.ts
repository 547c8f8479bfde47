import { whole } from "../../core/steps";
import { answerPage } from "../../core/workThread";
import type { WorldJobs } from "../files/worldThread";
import { paintings } from "./paintings";

answerPage(globalThis as unknown as Parameters<typeof answerPage>[0], {
  paint(name) {
    const painting = paintings.find((one) => one.name === name);
    return painting && whole<object>(painting.steps());
  },
  async photo(address, size) {
    // The page has just loaded the photo, so the browser's cache has it.
    const response = await fetch(address, { cache: "force-cache" });
    if (!response.ok) return undefined;
    const bitmap = await createImageBitmap(await response.blob(), {
      resizeWidth: size,
      resizeHeight: size,
      resizeQuality: "high",
      colorSpaceConversion: "none",
    });
    const context = new OffscreenCanvas(size, size).getContext("2d", { willReadFrequently: true })!;
    context.drawImage(bitmap, 0, 0);
    bitmap.close();
    return context.getImageData(0, 0, size, size).data;
  },
} satisfies WorldJobs);
