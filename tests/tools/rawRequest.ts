import { connect } from "node:net";

/** Sends a text as it is, whatever a proper client would say to it. Reads only when all is sent, until the other side closes. */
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
