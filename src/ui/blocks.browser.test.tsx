import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, it } from "vitest";
import { userEvent } from "vitest/browser";
import { trainerHub } from "../core/trainerHub";
import { setLanguage } from "../i18n/translate";
import { AppBackdrop } from "./AppBackdrop";
import { Illustration } from "./Illustration";
import { illustrationUrl } from "./illustrations";
import { Photo } from "./Photo";
import { SegmentedControl } from "./SegmentedControl";
import { StatusPill } from "./StatusPill";
import { useLanguage } from "./useLanguage";
import { useHubAction, useTrainerHub } from "./useTrainerHub";
import "./styles/index.css";

let host: HTMLElement;
let root: Root;
const show = (screen: React.ReactNode) => flushSync(() => root.render(screen));

beforeEach(() => {
  host = document.body.appendChild(document.createElement("div"));
  root = createRoot(host);
  setLanguage("de");
});

afterEach(() => {
  root.unmount();
  host.remove();
  setLanguage("system");
  delete document.documentElement.dataset.theme;
});

it("tells of every press of an option, also of the chosen one, but of none that is locked", async () => {
  const chosen: string[] = [];
  const options = [
    { value: "a", label: "A" },
    { value: "b", label: "B" },
    { value: "c", label: "C", hint: "Level 30", disabled: true },
  ];
  show(
    <SegmentedControl
      label="Wahl"
      options={options}
      value="a"
      onChange={(value) => {
        chosen.push(value);
      }}
    />,
  );
  const [a, b, c] = host.querySelectorAll("button");
  await userEvent.click(a);
  await userEvent.click(b);
  await userEvent.click(c, { force: true });
  expect(chosen).toEqual(["a", "b"]);
  expect([a, b].map((button) => button.ariaPressed)).toEqual(["true", "false"]);
});

it("changes its language at once", () => {
  function Screen() {
    useLanguage();
    return <StatusPill state="reconnecting" />;
  }
  show(<Screen />);
  expect(host.textContent).toBe("Verbinde neu ...");
  flushSync(() => setLanguage("en"));
  expect(host.textContent).toBe("Reconnecting ...");
});

it("shows no sign of a picture that can't be loaded, and the next one in its place", async () => {
  const visibility = () => getComputedStyle(host.querySelector("img")!).visibility;
  show(<Photo src="/missing.webp" alt="Leere Straße" />);
  await expect.poll(visibility).toBe("hidden");
  show(<Photo src={illustrationUrl("hinweise/offline")} alt="Leere Straße" />);
  await expect.poll(visibility).toBe("visible");
});

it("follows the hub, and hands each action to the newest handler until it goes", async () => {
  const heard: string[] = [];
  function Screen({ name }: { name: string }) {
    useHubAction((action) => {
      heard.push(`${name} ${action}`);
    });
    return useTrainerHub().gear;
  }
  const before = trainerHub.gear;
  show(<Screen name="first" />);
  trainerHub.handleAction("up");
  show(<Screen name="second" />);
  trainerHub.handleAction("up");
  trainerHub.setGear(3);
  await expect.poll(() => host.textContent).toBe("3");
  show(null);
  trainerHub.handleAction("up");
  trainerHub.setGear(before);
  expect(heard).toEqual(["first up", "second up"]);
});

it("leaves no trace of a picture that doesn't exist", () => {
  show(<Illustration name="gibt/es-nicht" alt="Nichts" />);
  expect(host.childElementCount).toBe(0);
});

it("shows colours and the landscape by theme", () => {
  const colour = () => getComputedStyle(document.documentElement).backgroundColor;
  show(
    <>
      <AppBackdrop />
      <div className="illu-backdrop" />
    </>,
  );
  const seen = ["dark", "light"].map((theme) => {
    document.documentElement.dataset.theme = theme;
    return [colour(), getComputedStyle(host.lastElementChild!).display];
  });
  expect(seen).toEqual([
    ["rgb(6, 22, 29)", "block"],
    ["rgb(234, 240, 239)", "none"],
  ]);
});
