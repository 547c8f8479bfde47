/**
 * Content security policy for the pages of the program and of the website, in browsers, in the desktop program and in
 * the Android app. They may load their own files and connect to `services`. Scripts and styles must be files: inline
 * ones are blocked.
 */
export function contentPolicy(services: readonly string[] = []): string {
  return [
    "default-src 'none'",
    // Compressed models are unpacked by WebAssembly.
    "script-src 'self' 'wasm-unsafe-eval'",
    // Hash of src/app/intro/firstPicture.css, the only inline styles: they are written into the program's page, so that
    // its first picture needn't wait for a file.
    "style-src 'self' 'sha256-FL97pkSqu4sL2/gNFyztQ2b0BfPvfQ9R0xFIOXzU10o='",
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

/** Origins to allow for one service. A service with a WebSocket also answers plain HTTP requests. */
function originsOf(address: string): string[] {
  const { protocol, host } = new URL(address);
  return [...new Set([protocol, protocol.replace("ws", "http")])].map((each) => `${each}//${host}`);
}
