import { bench } from "../../tests/tools/bench";
import { bytesPerCall } from "../../tests/tools/bytesPerCall";
import { Disposer } from "./disposer";

const thing = {
  freed: 0,
  dispose() {
    this.freed++;
  },
};

function ownAndFree(): void {
  const disposer = new Disposer();
  for (let i = 0; i < 1000; i++) disposer.own(thing);
  disposer.dispose();
}

function plainList(): void {
  const things: (typeof thing)[] = [];
  for (let i = 0; i < 1000; i++) things.push(thing);
  for (const each of things.toReversed()) each.dispose();
}

bench("disposer", ({ count, time }) => {
  count("bytes per thing", bytesPerCall(ownAndFree) / 1000, 160);
  time("own and free 1000 things", ownAndFree, plainList);
});
