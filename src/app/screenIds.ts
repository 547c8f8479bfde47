export type ScreenId =
  | "home"
  | "devices"
  | "settings"
  | "ride"
  | "games"
  | "training"
  | "history"
  | "events"
  | "groups"
  | "progress";
