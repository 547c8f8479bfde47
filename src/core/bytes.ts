/** What the platform's functions take: bytes in memory that no other thread shares. */
export type Bytes = Uint8Array<ArrayBuffer>;

/** The same memory as bytes, exactly the part that the view shows. */
export function asBytes<B extends ArrayBufferLike>(view: ArrayBufferView<B>): Uint8Array<B> {
  return new Uint8Array(view.buffer, view.byteOffset, view.byteLength);
}

/** The same memory for reading and writing numbers. */
export function asDataView<B extends ArrayBufferLike>(view: ArrayBufferView<B>): DataView<B> {
  return new DataView(view.buffer, view.byteOffset, view.byteLength);
}

/** In standard base64, not in the one for addresses. */
export function bytesToBase64(bytes: Uint8Array): string {
  // A call takes only so many arguments. All characters are encoded in one go, or each chunk would end in "=".
  const chunk = 32_768;
  let characters = "";
  for (let i = 0; i < bytes.length; i += chunk) characters += String.fromCharCode(...bytes.subarray(i, i + chunk));
  return btoa(characters);
}
