// The window "Gerät wählen": shows what the search finds, and tells what the rider chooses.

/** @type {import("../../src/core/desktopBridges").DevicePicker} */
const picker = Reflect.get(globalThis, "picker");
const [state, list, cancel] = ["state", "devices", "cancel"].map(
  (id) => /** @type {HTMLElement} */ (document.getElementById(id)),
);

/** By device. They stay while the list grows: a new one would lose the focus, and the click that has begun on the old one. @type {Map<string, HTMLButtonElement>} */
const buttons = new Map();

/** @param {string} id */
function addButton(id) {
  const button = document.createElement("button");
  button.onclick = () => picker.choose(id);
  buttons.set(id, button);
  list.appendChild(document.createElement("li")).append(button);
  if (document.activeElement === document.body) button.focus();
  return button;
}

picker.onDevices((devices) => {
  for (const [id, button] of buttons) {
    if (devices.some((device) => device.id === id)) continue;
    button.parentElement?.remove();
    buttons.delete(id);
  }
  for (const { id, name } of devices) (buttons.get(id) ?? addButton(id)).textContent = name || "Unbekanntes Gerät";
  const text = devices.length > 0 ? "Gerät anklicken zum Verbinden. Die Suche läuft weiter." : "Suche läuft ...";
  // Said again, it would be read aloud again.
  if (state.textContent !== text) state.textContent = text;
});

cancel.onclick = () => picker.cancel();

addEventListener("keydown", (event) => {
  if (event.key === "Escape") picker.cancel();
  // Still held from the button that opened this window.
  if (event.key === "Enter" && event.repeat) event.preventDefault();
  const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
  if (!step) return;
  event.preventDefault();
  const all = [...document.querySelectorAll("button")];
  all[all.findIndex((button) => button === document.activeElement) + step]?.focus();
});

// One mark for mouse and keys together.
addEventListener("pointermove", ({ target }) => {
  if (target instanceof Element) target.closest("button")?.focus({ preventScroll: true });
});
