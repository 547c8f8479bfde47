import { badRequest, notFound, type Call, type Reply, type Route } from "./route";

export interface FoundRoute {
  route: Route;
  params: Call["params"];
}

export function findRoute(
  routes: readonly Route[],
  method: string | undefined,
  path: string,
): FoundRoute | { refused: Reply } {
  // Monitors ask for the head alone. Node leaves out the body.
  const wanted = method === "HEAD" ? "GET" : method;
  for (const route of routes) {
    const encoded = route.method === wanted && fillPattern(route.path, path);
    if (!encoded) continue;
    try {
      return { route, params: Object.fromEntries(encoded.map(([name, text]) => [name, decodeURIComponent(text)])) };
    } catch {
      return { refused: badRequest };
    }
  }
  return { refused: notFound };
}

/** Returns what `path` has in the places of the pattern's parameters, or undefined if it has another shape. */
function fillPattern(pattern: string, path: string): [name: string, text: string][] | undefined {
  const [wanted, given] = [pattern.split("/"), path.split("/")];
  const fits =
    wanted.length === given.length &&
    wanted.every((part, i) => (part.startsWith(":") ? given[i] !== "" : given[i] === part));
  return fits ? wanted.flatMap((part, i) => (part.startsWith(":") ? [[part.slice(1), given[i]]] : [])) : undefined;
}
