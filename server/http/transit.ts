import { setMaxListeners } from "node:events";
import type { IncomingMessage, ServerResponse } from "node:http";

/** Most bytes on one way: enough for a club whose members fetch years of rides at once. */
const usualMost = 120 * 1024 * 1024;

/**
 * Counts what stays in the memory until a client has sent or read all of it. With `mostBytes` on one way, there is no
 * room for more.
 */
export function openTransit(mostBytes = usualMost) {
  const bytesOf = new Map<string, number>();

  /** `way` names a network and a direction. False when other documents have to arrive there first. */
  return (way: string, size: number, { socket }: IncomingMessage, response: ServerResponse): boolean => {
    const before = bytesOf.get(way) ?? 0;
    if (before >= mostBytes) return false;
    // Nothing is kept for whoever has left.
    if (socket.destroyed) return true;
    let bytes = size;
    bytesOf.set(way, before + bytes);
    const free = () => {
      response.off("close", free);
      socket.off("close", free);
      const left = (bytesOf.get(way) ?? 0) - bytes;
      // `response` and `socket` may both call this, one right after the other.
      bytes = 0;
      if (left > 0) bytesOf.set(way, left);
      else bytesOf.delete(way);
    };
    response.once("close", free);
    // An answer that waits behind another one isn't told when their connection ends. Any number may wait there.
    setMaxListeners(0, socket);
    socket.once("close", free);
    return true;
  };
}
