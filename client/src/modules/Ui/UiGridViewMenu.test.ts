import { observable } from 'mobx';
import { expect, test, vi } from 'vitest';
import { GridViewSetting } from '#shared/ui.ts';
import { type MenuSettings, UiGridViewMenu } from './UiGridViewMenu.ts';

const { DynamicSlot, DynamicSlotOnlyWithPaginatedSlots, AutoSyncGridView } = GridViewSetting;

function openMenu() {
  const values = observable.map<GridViewSetting, boolean>();
  const settings = {
    // A setting that was never written counts as off, so each test starts with everything off and
    // an empty map.
    isEnabled: (setting: GridViewSetting) => values.get(setting) ?? false,
    setIsEnabled: (setting: GridViewSetting, isEnabled: boolean) => values.set(setting, isEnabled),
    saveSettings: vi.fn(),
    isSyncInProgress: false,
  };
  const menu = new UiGridViewMenu({ room: {}, settings: settings as unknown as MenuSettings });
  return { menu, values, settings };
}

test('the dynamic tile first comes only with several pages, and that choice is then left alone', () => {
  const { menu, values } = openMenu();
  menu.toggleToggleDynamicSlot();
  expect(Object.fromEntries(values)).toEqual({ [DynamicSlot]: true, [DynamicSlotOnlyWithPaginatedSlots]: true });
  menu.toggleToggleDynamicSlotOnlyWithPaginatedSlots();
  menu.toggleToggleDynamicSlot();
  // The tile was on at the second switch, so only its own value changed; the other stays off as
  // the person left it.
  expect(Object.fromEntries(values)).toEqual({ [DynamicSlot]: false, [DynamicSlotOnlyWithPaginatedSlots]: false });
});

test('automatic sync belongs to the call and is not saved', () => {
  const { menu, values, settings } = openMenu();
  menu.toggleAutoSyncGridView();
  expect(values.get(AutoSyncGridView)).toBe(true);
  expect(settings.saveSettings).not.toHaveBeenCalled();
  menu.toggleToggleRaisedHand();
  // One call in total shows that the raised hand was saved and automatic sync was not.
  expect(settings.saveSettings).toHaveBeenCalledTimes(1);
});

test('while one change is on its way to the others, no second one is made', () => {
  const { menu, values, settings } = openMenu();
  settings.isSyncInProgress = true;
  menu.toggleToggleRaisedHand();
  menu.toggleToggleDynamicSlot();
  // Empty rather than false: nothing was written, not even the first of the dynamic tile's two
  // values.
  expect([...values]).toEqual([]);
});
