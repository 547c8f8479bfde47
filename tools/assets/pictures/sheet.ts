import { illustrationAspect } from "../../../src/ui/illustrations";
import { addTile, type Sheet } from "../look/tiles";

/** Shows each picture in the frame that the screens cut out, and the transparent symbol on dark and on light. */
export const sheet: Sheet = async (files) => {
  for (const file of files) {
    const image = new Image();
    image.src = `/assets/${file}`;
    await image.decode();
    const isIllustration = file.startsWith("illustrations/");
    Object.assign(image.style, {
      width: file.startsWith("icons/") ? "160px" : "500px",
      aspectRatio: isIllustration ? illustrationAspect(file.replace(/^illustrations\/|\.\w+$/g, "")) : "auto",
      objectFit: "cover",
      borderRadius: "20px",
      background: /symbol/.test(file) ? "linear-gradient(90deg, #06161d 50%, #eaf0ef 50%)" : "#01141d",
    });
    addTile(file, image);
  }
};
