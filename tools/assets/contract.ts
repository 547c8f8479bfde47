/** What the program relies on in the files of a family. Each family has one in its file contract.ts. */
export interface Contract {
  /** Every file that the program asks for, below assets/. Names come from the program's own tables. */
  files: readonly string[];
  /** What is wrong with a file, in words that go on after its name. */
  faultsOf: (file: string) => Promise<string[]>;
  /**
   * A file that is quickly made: its recipe runs twice, and must give equal bytes. Left out where all take many
   * seconds.
   */
  cheapest?: string;
}
