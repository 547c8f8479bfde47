/** Bytes in memory that no other thread shares, as most browser functions require. */
export type Bytes = Uint8Array<ArrayBuffer>;

/** Returns the bytes that `view` covers, without copying them. */
export function asBytes<B extends ArrayBufferLike>(view: ArrayBufferView<B>): Uint8Array<B> {
  return new Uint8Array(view.buffer, view.byteOffset, view.byteLength);
}

/** Returns a `DataView` of the bytes that `view` covers, without copying them. */
export function asDataView<B extends ArrayBufferLike>(view: ArrayBufferView<B>): DataView<B> {
  return new DataView(view.buffer, view.byteOffset, view.byteLength);
}

/** Encodes in standard base64, not in its variant for URLs. */
export function bytesToBase64(bytes: Uint8Array): string {
  // In chunks, because a call takes only so many arguments. `btoa` gets all characters at once, or each chunk would end
  // in "=".
  const chunk = 32_768;
  let characters = "";
  for (let i = 0; i < bytes.length; i += chunk) characters += String.fromCharCode(...bytes.subarray(i, i + chunk));
  return btoa(characters);
}
