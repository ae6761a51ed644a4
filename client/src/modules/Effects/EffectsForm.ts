import { action, computed, observable, observableRef, toJS } from 'mobx';
import type { UserSettings } from '../User/UserSettings.ts';
import { defaultStoredEffects, type VideoEffectsSettings } from './videoEffects.ts';

/** A value in a record of effects, by the names that lead to it: "colorFilter.power". */
export type EffectPath = string;

/** The effects as somebody is just choosing them. Nobody else sees them before they are applied. */
export class EffectsForm {
  @observableRef accessor actualEffects: VideoEffectsSettings;
  /** The last value of every effect, also of those that are off. */
  @observableRef accessor storedEffects: VideoEffectsSettings;
  @observable accessor isDirty = false;
  /** Settles once no picture of the person's own is being read: whoever applies right after choosing one means it too. */
  upload: Promise<unknown> = Promise.resolve();

  constructor({ effects, storedEffects }: Pick<UserSettings, 'effects' | 'storedEffects'>) {
    this.actualEffects = { ...toJS(effects) };
    this.storedEffects = { ...defaultStoredEffects, ...toJS(storedEffects) };
  }

  @computed get isSomeEffectsEnabled() {
    return this.isOn(Object.keys(this.actualEffects));
  }

  isOn(paths: readonly EffectPath[]) {
    return paths.some((path) => valueAt(this.actualEffects, path) !== undefined);
  }

  /** A section that is switched on again looks as it did before. */
  @action switch(paths: readonly EffectPath[], isOn: boolean) {
    for (const path of paths) {
      if (isOn) {
        this.setActual(path, valueAt(this.storedEffects, path));
      } else {
        this.setStored(path, valueAt(this.actualEffects, path));
        this.setActual(path, undefined);
      }
    }
  }

  @action setActual(path: EffectPath, value: unknown) {
    this.actualEffects = withValueAt(this.actualEffects, path.split('.'), value);
    this.isDirty = true;
  }

  @action setStored(path: EffectPath, value: unknown) {
    this.storedEffects = withValueAt(this.storedEffects, path.split('.'), value);
    this.isDirty = true;
  }

  follow(upload: Promise<unknown>) {
    this.upload = upload;
  }

  @action reset() {
    this.actualEffects = {};
    this.isDirty = true;
  }
}

type Branch = Record<string, unknown>;

/** Undefined for what is off, also where the settings hold a null for it. */
export function valueAt(effects: VideoEffectsSettings, path: EffectPath): unknown {
  return path
    .split('.')
    .reduce<unknown>((branch, name) => (branch as Branch | undefined)?.[name] ?? undefined, effects);
}

function withValueAt(effects: object, [name = '', ...rest]: string[], value: unknown): object {
  const inner = (effects as Branch)[name];
  return { ...effects, [name]: rest.length ? withValueAt((inner as object | undefined) ?? {}, rest, value) : value };
}
