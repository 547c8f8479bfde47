import { userEvent } from "vitest/browser";
import "./blePage";

/** Runs `ask` inside a real click, which the device chooser demands. */
export async function clicked<T>(ask: () => Promise<T>): Promise<T> {
  const button = document.createElement("button");
  button.textContent = "Connect";
  const answer = new Promise<T>((resolve, reject) => {
    button.onclick = () => {
      ask().then(resolve, reject);
    };
  });
  // It may fail before the click is over; whoever awaits it below still gets the error.
  answer.catch(() => {});
  document.body.append(button);
  try {
    await userEvent.click(button);
  } finally {
    button.remove();
  }
  return answer;
}
