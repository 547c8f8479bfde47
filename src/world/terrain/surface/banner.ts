import { CanvasTexture, SRGBColorSpace } from "three";

const width = 1024;
const height = 128;
const squarePx = 32;

/** The program's name between two chequered flags. Without a drawing context it stays blank. */
export function bannerTexture(canvas: HTMLCanvasElement): CanvasTexture {
  canvas.width = width;
  canvas.height = height;
  const context = canvas.getContext("2d");
  if (context) paint(context);
  const texture = new CanvasTexture(canvas);
  texture.colorSpace = SRGBColorSpace;
  texture.anisotropy = 8;
  return texture;
}

function paint(context: CanvasRenderingContext2D): void {
  const ground = context.createLinearGradient(0, 0, width, 0);
  ground.addColorStop(0, "#ff5a2e");
  ground.addColorStop(1, "#ff7a3d");
  context.fillStyle = ground;
  context.fillRect(0, 0, width, height);
  for (const left of [0, width - 3 * squarePx]) {
    for (let column = 0; column < 3; column++) {
      for (let row = 0; row < 4; row++) {
        context.fillStyle = (column + row) % 2 === 0 ? "#111" : "#fff";
        context.fillRect(left + column * squarePx, row * squarePx, squarePx, squarePx);
      }
    }
  }
  context.fillStyle = "#fff";
  context.font = "italic 800 84px system-ui, Segoe UI, sans-serif";
  context.textAlign = "center";
  context.textBaseline = "middle";
  context.fillText("Tarnwell", width / 2, 68);
}
