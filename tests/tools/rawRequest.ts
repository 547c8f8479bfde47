import { connect } from "node:net";

/**
 * Sends a text over a bare connection, so that it may break the rules of HTTP. Only starts to read once all is sent,
 * and resolves with the answer when the server closes the connection.
 */
export function rawRequest(url: string, text: string): Promise<string> {
  return new Promise((resolve, reject) => {
    const { hostname, port } = new URL(url);
    const socket = connect(Number(port), hostname).setEncoding("utf8");
    let answer = "";
    socket.on("error", reject);
    socket.on("end", () => resolve(answer));
    socket.write(text, () =>
      socket.on("data", (part) => {
        answer += String(part);
      }),
    );
  });
}
