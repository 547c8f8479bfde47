import { join } from "node:path";
import { startHost } from "./host";

const DIST = join(import.meta.dirname, "../host");

startHost(DIST);
