import { join } from "node:path";
import { startHost } from "./host";

startHost(join(import.meta.dirname, "../host"));
