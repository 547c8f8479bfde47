import type { Route } from "../http/route";

/** Nothing yet: accounts and their documents will answer below `/konto/v1/`. */
export const accountRoutes: readonly Route[] = [];
