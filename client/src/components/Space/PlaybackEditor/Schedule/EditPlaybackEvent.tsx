/*
 * Shows the form that creates or updates one showing of a playback, as a dialog from the bottom in
 * mobile or compact view and as an ordinary dialog elsewhere. The edited event is turned into a
 * form value once, each field sends a partial change that is merged into it, and the chosen kind
 * decides which fields appear. On save the form is read back into a showing and sent through the
 * editor's `playbackEvents` module. Closing means resetting the edited event in that module's
 * store, since the schedule renders the dialog only while one is set.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { EditedPlaybackEvent } from '#modules/Event/PlaybackEventsListStore.ts';
import {
  createShowingForm,
  isShowingComplete,
  PlaybackEventKind,
  readShowingForm,
  type ShowingForm,
} from '#modules/Event/showingForm.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { getCurrentLanguage } from '#shared/language.ts';
import { ButtonSelect } from '#ui-kit/components/ButtonSelect.tsx';
import { Dialog } from '#ui-kit/components/Dialog.tsx';
import { DialogFromBottom } from '#ui-kit/components/DialogFromBottom.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { showSuccessToast } from '#ui-kit/toasts.tsx';
import { usePlaybackEditor } from '../editorContext.ts';
import { DayTimeFields } from './DayTimeFields.tsx';
import styles from './PlaybackSchedule.module.css';
import { Repeating } from './Repeating.tsx';
import { TimeZoneSelect } from './TimeZoneSelect.tsx';

interface EditPlaybackEventProps {
  playbackEvent: EditedPlaybackEvent;
  /** It is saved. */
  onClose(): Promise<unknown>;
}

/** Plans a showing, or changes one. */
export const EditPlaybackEvent = observer(({ playbackEvent, onClose }: EditPlaybackEventProps) => {
  const { t } = useTranslation();
  const { isMobileDeviceOrCompactView } = useStores().uiStore;
  const { playbackEvents } = usePlaybackEditor();
  // An event without an id is not stored yet, so this picks the title and button text here, and
  // the same id picks create or update in `useSave`.
  const isNew = !playbackEvent.id;

  // The initializer runs on mount only, so a later change of the event or language does not
  // overwrite what the user has entered. `initial` is also the reference that `canSave` compares
  // with.
  const [initial] = useState(() => createShowingForm(playbackEvent, getCurrentLanguage(), t('common.weekDaysShort')));
  const [form, setForm] = useState(initial);
  // The updater merges into the latest state, so two changes in a row both survive. It makes a new
  // object each time, so `form` stops being `initial` after the first change, even if the old
  // values are entered again.
  const change = (values: Partial<ShowingForm>) => setForm((current) => ({ ...current, ...values }));
  // The list may come meanwhile, and end what the module is busy with.
  const [isSaving, setSaving] = useState(false);
  const saveForm = useSave(playbackEvent.id, onClose);
  const save = async () => {
    setSaving(true);
    // This also resolves when the request brought no data, so the form is unlocked again for
    // another try.
    await saveForm(form);
    setSaving(false);
  };

  const isPersistent = form.kind === PlaybackEventKind.persistent;
  const isRecurrent = form.kind === PlaybackEventKind.recurrent;
  // A persistent showing has no further fields and can be saved at once. The other kinds need a
  // change and a complete form: an existing recurrent showing that was just opened has the button
  // disabled.
  const canSave = isPersistent || (form !== initial && isShowingComplete(form));

  const title = t(isNew ? 'admin.playbackEdit.scheduleCreating' : 'admin.playbackEdit.scheduleEditing');
  const close = () => playbackEvents.store.resetPlaybackEventToEdit();
  const content = (
    <div className={styles.form} inert={isSaving}>
      <ButtonSelect
        size="small"
        variant="space-equal"
        options={kinds.map(({ kind, text }) => ({ id: kind, text: t(text), selected: kind === form.kind }))}
        onChange={({ id }) => change({ kind: id })}
      />
      {!isPersistent && (
        <>
          <TimeZoneSelect timezone={form.timezone} onChange={(timezone) => change({ timezone })} />
          <DayTimeFields isFull={isRecurrent} form={form} onChange={change} />
        </>
      )}
      {isRecurrent && <Repeating daysOfWeek={form.daysOfWeek} onChange={(daysOfWeek) => change({ daysOfWeek })} />}
      <IconButton
        id="create-playback-event"
        variant="primary"
        fullWidth
        text={t(isNew ? 'common.create' : 'common.save')}
        disabled={isSaving || playbackEvents.isBusy || !canSave}
        onClick={() => void save()}
      />
    </div>
  );
  return isMobileDeviceOrCompactView ? (
    <DialogFromBottom isVisible title={title} onClose={close}>
      {content}
    </DialogFromBottom>
  ) : (
    <Dialog title={title} isUseClickOutsideDisabled onClose={close}>
      {content}
    </Dialog>
  );
});

/**
 * The ids are the enum values themselves, so what `ButtonSelect` reports goes straight into
 * `form.kind`.
 */
const kinds = [
  { kind: PlaybackEventKind.oneTime, text: 'admin.playbackEdit.oneTime' },
  { kind: PlaybackEventKind.recurrent, text: 'admin.playbackEdit.recurrent' },
  { kind: PlaybackEventKind.persistent, text: 'admin.playbackEdit.persistent' },
] as const;

/** What could not be saved stays in the dialog. */
function useSave(id: string | undefined, onSaved: () => Promise<unknown>) {
  const { t } = useTranslation();
  const { playback, playbackEvents } = usePlaybackEditor();
  return async (form: ShowingForm) => {
    const { spaceId, name } = playback!;
    const { store } = playbackEvents;
    // Kept by reference, to find out after the awaits whether the same event is still being
    // edited.
    const saved = store.playbackEventToEdit;
    const showing = { ...readShowingForm(form, getCurrentLanguage()), spaceId, name };
    const { data } = id
      ? await playbackEvents.updatePlaybackEvent({ ...showing, id })
      : await playbackEvents.createPlaybackEvent({ ...showing, playbackId: playback!.id });
    // No data counts as not saved: there is no toast and no reload, and the edited event stays
    // set, so the dialog keeps its values.
    if (!data) return;
    showSuccessToast(t(id ? 'admin.playbackEdit.successUpdate' : 'admin.playbackEdit.successCreate'));
    await onSaved();
    // The user may have closed the dialog meanwhile and opened another event. If A was saved and B
    // is open by now, the store holds B, which differs from `saved`, so B stays open.
    if (store.playbackEventToEdit === saved) store.resetPlaybackEventToEdit();
  };
}
