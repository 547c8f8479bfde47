import { styleText } from "node:util";
import type { Reporter, TestCase, TestModule, TestSpecification } from "vitest/node";
import type { BenchRow } from "../tests/tools/bench.ts";

/** Prints each bench as soon as it is measured: all of them make one table. */
export class BenchReporter implements Reporter {
  onTestRunStart(files: readonly TestSpecification[]): void {
    console.log(
      files.length === 0
        ? "No bench file has this in its name."
        : styleText("dim", line(["", "count", "budget", "median", "worst", "compared with"])),
    );
  }

  onTestCaseResult(test: TestCase): void {
    console.log(`${styleText("bold", test.fullName)}  ${styleText("dim", test.module.relativeModuleId)}`);
    for (const row of test.meta().bench ?? []) {
      console.log(
        "isOver" in row && row.isOver ? styleText("red", `${line(cells(row))}   over budget`) : line(cells(row)),
      );
    }
    printErrors((test.result().errors ?? []).filter(({ name }) => name !== "OverBudget"));
  }

  onTestRunEnd(modules: readonly TestModule[]): void {
    printErrors(modules.flatMap((module) => module.errors()));
  }
}

function cells(row: BenchRow): string[] {
  const what = `  ${row.what}`;
  if ("count" in row) return [what, counted(row.count), row.budget === undefined ? "" : counted(row.budget)];
  return [
    what,
    "",
    "",
    `${short(row.medianMs)} ms`,
    `${short(row.worstMs)} ms`,
    `${short(row.times)} × ${row.baseline}`,
  ];
}

function line([what, count = "", budget = "", median = "", worst = "", compared = ""]: string[]): string {
  const numbers = [count, budget, median, worst].map((cell) => cell.padStart(12)).join("");
  return `${what.padEnd(36)}${numbers}   ${compared}`.trimEnd();
}

function printErrors(errors: readonly { message: string; stack?: string }[]): void {
  for (const { message, stack = "" } of errors) {
    // The first line of the stack isn't always the message: of what took too long it only has a placeholder.
    const places = stack.split("\n").filter((line) => /^\s+at /.test(line) && !line.includes("node_modules"));
    console.log(styleText("red", [message, ...places].join("\n")));
  }
}

const counted = (value: number) => value.toLocaleString("en", { maximumFractionDigits: value < 10 ? 1 : 0 });
const short = (value: number) => String(Number(value.toPrecision(3)));
