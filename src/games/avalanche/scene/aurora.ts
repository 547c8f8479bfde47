import type { Sprite } from "../../kit/sprites";

const bandColours = ["45,212,191", "139,108,255", "45,212,191"];

/** Three bands of light that wave through the night, as seen in a picture of w × h. */
export function paintAurora({ image, w: width, h: height }: Sprite, w: number, h: number, time: number): void {
  const ctx = image.getContext("2d");
  if (!ctx) return;
  ctx.setTransform(1, 0, 0, 1, 0, 0);
  ctx.globalCompositeOperation = "source-over";
  ctx.clearRect(0, 0, width, height);
  ctx.scale(width / w, height / h);
  ctx.globalCompositeOperation = "lighter";
  bandColours.forEach((colour, n) => {
    const [centre, swing] = [h * (0.12 + 0.07 * n), 0.05 * h];
    const light = ctx.createLinearGradient(0, centre - swing, 0, centre + 0.14 * h);
    light.addColorStop(0, `rgba(${colour},0)`);
    light.addColorStop(0.35, `rgba(${colour},${0.13 + 0.04 * Math.sin(time + n)})`);
    light.addColorStop(1, `rgba(${colour},0)`);
    ctx.fillStyle = light;
    const edge = (x: number) => centre + swing * Math.sin(x / (0.18 * w) + 0.25 * time + n) + 0.3 * swing * Math.sin(x / (0.07 * w) - 0.4 * time);
    const step = Math.max(8, w / 60);
    ctx.beginPath();
    for (let x = 0; x <= w + step; x += step) ctx.lineTo(x, edge(x));
    for (let x = w + step; x >= -step; x -= step) ctx.lineTo(x, edge(x) + 0.12 * h);
    ctx.fill();
  });
}
