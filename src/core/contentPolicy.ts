/**
 * What the program's pages and the site's may load, run and reach, in browsers and in the desktop program: their own files,
 * and the services at these addresses. Scripts and styles have to be files: what else is written into a page is ignored.
 */
export function contentPolicy(services: readonly string[] = []): string {
  return [
    "default-src 'none'",
    // Compressed models are unpacked by WebAssembly.
    "script-src 'self' 'wasm-unsafe-eval'",
    // The rules of the sign that the program's page holds (src/app/intro/firstPicture.css): it mustn't wait for a file.
    "style-src 'self' 'sha256-4LmOJtxmD2p2zQtgNT26TFo1B1JjTyJ8VOZ89AA08VQ='",
    "img-src 'self' data: blob:",
    "font-src 'self'",
    "media-src 'self'",
    "manifest-src 'self'",
    // Textures that lie inside of a model are fetched from a blob.
    `connect-src ${["'self'", "blob:", ...services.flatMap(originsOf)].join(" ")}`,
    "base-uri 'none'",
    "form-action 'none'",
    "frame-ancestors 'none'",
  ].join("; ");
}

/** Who meets others through a socket also asks plain questions there. */
function originsOf(address: string): string[] {
  const { protocol, host } = new URL(address);
  return [...new Set([protocol, protocol.replace("ws", "http")])].map((each) => `${each}//${host}`);
}
