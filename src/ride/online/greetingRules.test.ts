import { expect, it } from "vitest";
import { GreetingRules, nearestPeers, type SocialPeer } from "./greetingRules";

const peer = (id: string, gapM: number, bot = true): SocialPeer => ({ id, name: id, gapM, bot });

it("leaves time between greetings and phrases", () => {
  const rules = new GreetingRules(() => 0.99);
  const near = [peer("bot0", 20)];
  expect(rules.greet(10, 0, near)).toMatchObject({ to: near });
  expect([11.4, 11.5].map((atS) => Object.keys(rules.say(atS, 6, near, false)))).toEqual([["fail"], ["to"]]);
  expect([rules.greet(14.9, 0, near), rules.greet(15, 0, near)]).toMatchObject([{ fail: "wait" }, { to: near }]);
  expect([rules.greet(30, 2, near), rules.greet(30, 0, [peer("bot1", 61)]), rules.say(30, 11, near, false)]).toEqual([
    { fail: "nobody" },
    { fail: "nobody" },
    { fail: "nobody" },
  ]);
});

it("lets at most two computer riders answer, and one come forward by itself", () => {
  const rules = new GreetingRules(() => 0);
  const near = [peer("a", 5), peer("b", -6), peer("c", 7), peer("net:d", 3, false)];
  rules.greet(0, 1, near);
  expect(rules.update(1, near)).toEqual([]);
  expect(rules.update(1.2, near).map((note) => [note.peer, note.greet])).toEqual([
    ["a", 0],
    ["b", 0],
  ]);
  expect(rules.update(40, near)).toMatchObject([{ peer: "a", greet: 0, dir: "in" }]);
  expect(rules.update(100, near)).toEqual([]);
  rules.say(101, 8, near, true);
  expect(rules.update(102.5, near)).toMatchObject([{ peer: "a", say: 9 }]);
});

it("lets a computer rider come forward every few minutes, or as soon as one is near", () => {
  const rules = new GreetingRules(() => 0);
  const greeted = (near: SocialPeer[], ...atS: number[]) => atS.filter((nowS) => rules.update(nowS, near).length > 0);
  expect(greeted([peer("felix", -6)], 39, 40, 159, 160)).toEqual([40, 160]);
  expect(greeted([peer("felix", 31)], 280)).toEqual([]);
  expect(greeted([peer("felix", 30)], 289, 290)).toEqual([290]);
});

it("reaches the eight nearest, friend or not", () => {
  const many = Array.from({ length: 12 }, (_, i) => peer(String(i), i % 2 ? -i : i));
  expect(nearestPeers([...many, peer("lost", NaN)], 60).map(({ id }) => id)).toEqual([
    "0",
    "1",
    "2",
    "3",
    "4",
    "5",
    "6",
    "7",
  ]);
  expect(nearestPeers([...many, peer("net:a", -59, false), peer("net:b", 61, false)], 60).map(({ id }) => id)).toEqual([
    "0",
    "1",
    "2",
    "3",
    "4",
    "5",
    "6",
    "7",
  ]);
});
