const fadeMs = 240;

/** Takes away the sign that the page itself holds: by now there is something to see behind it. */
export function leaveFirstPicture(): void {
  const picture = document.getElementById("first-picture");
  if (!picture) return;
  picture.classList.add("leaving");
  setTimeout(() => picture.remove(), fadeMs);
}
