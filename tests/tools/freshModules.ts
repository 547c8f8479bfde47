import { vi } from "vitest";

// Runs before each file that shares a process with others: what they left in our modules must not decide whether it passes.
vi.resetModules();
