import { expect, it, vi } from "vitest";
import { RideEventBus } from "./rideEvents";

it("reaches every listener of the moment, also behind one that fails or leaves", () => {
  const warn = vi.spyOn(console, "warn").mockReturnValue();
  const bus = new RideEventBus();
  const heard: string[] = [];
  bus.on(() => {
    throw new Error("broken");
  });
  const leave = bus.on(({ kind }) => {
    heard.push(`once ${kind}`);
    leave();
  });
  const always = ({ kind }: { kind: string }) => {
    heard.push(kind);
  };
  bus.on(always);
  const stop = bus.on(always);
  bus.emit({ kind: "go" });
  bus.emit({ kind: "egg" });
  expect(heard).toEqual(["once go", "go", "egg"]);
  expect(warn.mock.calls.map(([text, kind]) => [text, kind])).toEqual([
    ["Fahrt-Ereignis: Zuhörer fehlgeschlagen", "go"],
    ["Fahrt-Ereignis: Zuhörer fehlgeschlagen", "egg"],
  ]);
  warn.mockRestore();
  stop();
  expect(bus.size).toBe(1);
});
