import { vi } from "vitest";

// Runs before each test file that shares its process with others: state that these left in our modules must not decide
// whether it passes.
vi.resetModules();
