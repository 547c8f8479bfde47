import { setMaxListeners } from "node:events";
import type { IncomingMessage, ServerResponse } from "node:http";

/** Enough for a club whose members fetch years of rides at once. */
const usualMost = 120 * 1024 * 1024;

/** Counts what stays in the memory until a client has sent or read all of it. With `mostBytes` on the way from and to one network, it gets no more. */
export function openTransit(mostBytes = usualMost) {
  const bytesOf = new Map<string, number>();

  /** False when other documents of this network have to arrive first. */
  return (network: string, size: number, { socket }: IncomingMessage, response: ServerResponse): boolean => {
    const before = bytesOf.get(network) ?? 0;
    if (before >= mostBytes) return false;
    // Nothing is kept for whoever has left.
    if (socket.destroyed) return true;
    let bytes = size;
    bytesOf.set(network, before + bytes);
    const free = () => {
      response.off("close", free);
      socket.off("close", free);
      const left = (bytesOf.get(network) ?? 0) - bytes;
      // Both may call, one right after the other.
      bytes = 0;
      if (left > 0) bytesOf.set(network, left);
      else bytesOf.delete(network);
    };
    response.once("close", free);
    // An answer that waits behind another one isn't told when their connection ends. Any number may wait there.
    setMaxListeners(0, socket);
    socket.once("close", free);
    return true;
  };
}
