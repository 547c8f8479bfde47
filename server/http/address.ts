/** The two halves of a request's address, both still URL-encoded. */
export function splitAddress(url = ""): { path: string; query: string } {
  const mark = url.indexOf("?");
  return mark < 0 ? { path: url, query: "" } : { path: url.slice(0, mark), query: url.slice(mark + 1) };
}
