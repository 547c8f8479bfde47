/** How often each of these was drawn on a counting canvas. */
export interface CanvasCounts {
  fills: number;
  strokes: number;
  images: number;
  texts: number;
  gradients: number;
}

const gradient = { addColorStop() {} };
const measured = { width: 40 };

/**
 * A canvas that draws nothing and only counts, so that games and their pictures run in Node. Set the members of
 * `counts` to 0 before a frame. These are plain methods, because a proxy would box every number that it is handed, and
 * that would be counted as the frame's garbage.
 */
export function countingCanvas(): { ctx: CanvasRenderingContext2D; counts: CanvasCounts } {
  const counts: CanvasCounts = { fills: 0, strokes: 0, images: 0, texts: 0, gradients: 0 };
  const ctx = {
    canvas: { width: 1280, height: 720 },
    globalAlpha: 0.5,
    lineWidth: 0.5,
    lineDashOffset: 0.5,
    miterLimit: 0.5,
    shadowBlur: 0.5,
    shadowOffsetX: 0.5,
    shadowOffsetY: 0.5,
    fillStyle: "",
    strokeStyle: "",
    font: "",
    textAlign: "",
    textBaseline: "",
    lineCap: "",
    lineJoin: "",
    globalCompositeOperation: "",
    filter: "",
    shadowColor: "",
    imageSmoothingEnabled: true,
    imageSmoothingQuality: "",
    letterSpacing: "",
    fill() {
      counts.fills++;
    },
    fillRect() {
      counts.fills++;
    },
    stroke() {
      counts.strokes++;
    },
    strokeRect() {
      counts.strokes++;
    },
    drawImage() {
      counts.images++;
    },
    fillText() {
      counts.texts++;
    },
    strokeText() {
      counts.texts++;
    },
    measureText: () => measured,
    createLinearGradient() {
      counts.gradients++;
      return gradient;
    },
    createRadialGradient() {
      counts.gradients++;
      return gradient;
    },
    createConicGradient() {
      counts.gradients++;
      return gradient;
    },
    createPattern() {
      counts.gradients++;
      return gradient;
    },
    beginPath() {},
    closePath() {},
    moveTo() {},
    lineTo() {},
    quadraticCurveTo() {},
    bezierCurveTo() {},
    arc() {},
    arcTo() {},
    ellipse() {},
    rect() {},
    roundRect() {},
    clip() {},
    save() {},
    restore() {},
    translate() {},
    rotate() {},
    scale() {},
    transform() {},
    setTransform() {},
    resetTransform() {},
    setLineDash() {},
    clearRect() {},
  };
  return { ctx: ctx as unknown as CanvasRenderingContext2D, counts };
}
