// Types that all areas share about a world: plain records, and interfaces of the objects in them.
export type * from "./records/course";
export type * from "./records/figure";
export type * from "./records/frame";
export type * from "./records/geometry";
export type * from "./records/ground";
export type * from "./records/landscape";
export type * from "./records/layout";
export type * from "./records/network";
export type * from "./records/rider";
export type * from "./records/route";
export type * from "./records/theme";
