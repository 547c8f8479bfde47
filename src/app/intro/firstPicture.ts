const fadeMs = 240;

/**
 * Fades out the logo that the page shows while the program starts. Call it once there is something to see behind it.
 */
export function leaveFirstPicture(): void {
  const picture = document.getElementById("first-picture");
  if (!picture) return;
  picture.classList.add("leaving");
  setTimeout(() => picture.remove(), fadeMs);
}
