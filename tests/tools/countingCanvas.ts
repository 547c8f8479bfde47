/** Counts what a frame draws, without drawing it: games and their pictures run in Node with it. */
export interface CanvasCounts { fills: number; strokes: number; images: number; texts: number; gradients: number }

const counted: Readonly<Record<string, keyof CanvasCounts>> = {
  fill: "fills", fillRect: "fills", stroke: "strokes", strokeRect: "strokes", drawImage: "images", fillText: "texts", strokeText: "texts",
  createLinearGradient: "gradients", createRadialGradient: "gradients", createPattern: "gradients",
};

const gradient = { addColorStop() {} };
const measured = { width: 40 };

/** `counts` grows with every call; set its members to 0 before a frame. */
export function countingCanvas(): { ctx: CanvasRenderingContext2D; counts: CanvasCounts } {
  const counts: CanvasCounts = { fills: 0, strokes: 0, images: 0, texts: 0, gradients: 0 };
  const own: Record<string | symbol, unknown> = { canvas: { width: 1280, height: 720 }, globalAlpha: 1 };
  const calls = new Map<string | symbol, () => unknown>();
  const ctx = new Proxy(own, {
    get(_, name) {
      if (name in own) return own[name];
      let call = calls.get(name);
      if (!call) {
        const what = typeof name === "string" ? counted[name] : undefined;
        const answer = what === "gradients" ? gradient : name === "measureText" ? measured : undefined;
        call = () => {
          if (what) counts[what]++;
          return answer;
        };
        calls.set(name, call);
      }
      return call;
    },
    set(_, name, value) {
      own[name] = value;
      return true;
    },
  });
  return { ctx: ctx as unknown as CanvasRenderingContext2D, counts };
}
