import { setMaxListeners } from "node:events";
import type { IncomingMessage, ServerResponse } from "node:http";

/** Enough for a club whose members fetch years of rides at once. */
const usualMost = 120 * 1024 * 1024;

/** Counts the answers that stay in the memory until their clients have read them. With `mostBytes` on the way to one network, it gets no more. */
export function openUnread(mostBytes = usualMost) {
  const bytesTo = new Map<string, number>();

  /** False when this network has to read first what it asked for before. */
  return (network: string, text: string, { socket }: IncomingMessage, response: ServerResponse): boolean => {
    const before = bytesTo.get(network) ?? 0;
    if (before >= mostBytes) return false;
    // Nothing is kept for whoever has left.
    if (socket.destroyed) return true;
    let bytes = Buffer.byteLength(text);
    bytesTo.set(network, before + bytes);
    const free = () => {
      response.off("close", free);
      socket.off("close", free);
      const left = (bytesTo.get(network) ?? 0) - bytes;
      // Both may call, one right after the other.
      bytes = 0;
      if (left > 0) bytesTo.set(network, left);
      else bytesTo.delete(network);
    };
    response.once("close", free);
    // An answer that waits behind another one isn't told when their connection ends. Any number may wait there.
    setMaxListeners(0, socket);
    socket.once("close", free);
    return true;
  };
}
