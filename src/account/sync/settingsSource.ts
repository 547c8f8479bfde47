import type { Emitter } from "../../core/emitter";
import { normaliseSettings, type AppSettings } from "../../core/settings";
import type { DocumentKey } from "../client/protocol";
import { isPlainObject } from "../client/values";
import { canonicalJson } from "./canonicalJson";
import type { SyncSource } from "./syncDocument";

/** Holder of the settings in force; in the program, that is the trainer hub. */
export interface SettingsHolder {
  readonly settings: Readonly<AppSettings>;
  /** Also fires when something other than the settings has changed. */
  readonly onChange: Emitter;
  applySettings(settings: AppSettings): void;
}

/** Syncs some fields of the settings as one document. What two devices changed is merged field by field. */
export function settingsSyncSource<Name extends keyof AppSettings>(
  key: DocumentKey,
  names: readonly Name[],
  holder: SettingsHolder,
): SyncSource<Pick<AppSettings, Name>> {
  type Fields = Pick<AppSettings, Name>;
  const pick = (settings: Readonly<AppSettings>) =>
    Object.fromEntries(names.map((name) => [name, settings[name]])) as Fields;
  const complete = (value: object) => pick(normaliseSettings({ ...holder.settings, ...value }));
  return {
    key,
    keepBase: true,
    read: () => pick(holder.settings),
    write: (value) => holder.applySettings(normaliseSettings({ ...holder.settings, ...complete(value) })),
    parse: (value) => (isPlainObject(value) ? complete(value) : null),
    merge(local, remote, localChanged, base) {
      if (!localChanged) return remote;
      if (!base) return local;
      const own = names.filter((name) => canonicalJson(local[name]) !== canonicalJson(base[name]));
      return { ...remote, ...Object.fromEntries(own.map((name) => [name, local[name]])) };
    },
    onChange(listener) {
      let seen = holder.settings;
      return holder.onChange.on(() => {
        if (holder.settings === seen) return;
        seen = holder.settings;
        listener();
      });
    },
  };
}
