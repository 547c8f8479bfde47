import { errorCodeOf } from "../src/account/client/errors";
import { isValidPassword } from "../src/account/client/inputRules";

// The page that a mail leads to. Opening it changes nothing, since mail programs open links to check them; its button
// does.
const form = document.querySelector("form");
const button = document.querySelector("button");
const password = document.querySelector("input");
const token = location.hash.slice(1);

function show(answer: string): void {
  const texts = [...document.querySelectorAll<HTMLElement>("[data-answer]")];
  const shown =
    texts.find((text) => text.dataset.answer === answer) ?? texts.find((text) => text.dataset.answer === "server");
  for (const text of texts) text.hidden = text !== shown;
  const over = answer === "done" || answer === "not_found";
  if (form) form.hidden = over;
  const onward = document.querySelector<HTMLElement>("main > a");
  if (onward) onward.hidden = !over;
}

async function send(address: string): Promise<string> {
  if (password && !isValidPassword(password.value)) return "bad_request";
  const reply = await fetch(address, {
    method: "POST",
    headers: { "Content-Type": "application/json" },
    body: JSON.stringify({ token, password: password?.value }),
  }).catch(() => undefined);
  if (!reply) return "offline";
  if (reply.status === 204) return "done";
  // A reply that isn't JSON comes from somebody else, such as a network's sign-in page, whatever its status.
  const body: unknown = await reply.json().catch(() => undefined);
  return body === undefined ? "server" : errorCodeOf(reply.status, body);
}

form?.addEventListener("submit", (event) => {
  event.preventDefault();
  if (!button || button.disabled) return;
  button.disabled = true;
  void send(form.dataset.address ?? "").then((answer) => {
    button.disabled = false;
    show(answer);
  });
});

// A newer mail's link may be opened in this tab. It differs only behind the #, and browsers don't reload a page for
// that.
addEventListener("hashchange", () => location.reload());

if (!token) show("not_found");
else if (button) button.disabled = false;
