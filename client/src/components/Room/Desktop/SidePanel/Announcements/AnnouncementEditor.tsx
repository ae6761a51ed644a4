/*
 * Edits an announcement through a draft held in the announcements store. Each field writes its
 * change to the draft, and the observer shows the new value, so the form keeps no copy of the
 * texts; the one thing it remembers itself is whether the link was refused. Saving trims and
 * checks the link, puts the draft into the list as an update or a new entry, saves the list and
 * ends the editing. Cancelling ends the editing without touching the list.
 */
import { observer } from 'mobx-react-lite';
import { type FormEvent, useState } from 'react';
import { useAnnouncements } from '#hooks/useAnnouncements.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { type Announcement, AnnouncementButtonType } from '#modules/Announcements/announcement.ts';
import { getPayformHost } from '#modules/Payment/ProdamusWidget.ts';
import { PaymentCurrency } from '#shared/accounts.ts';
import { isValidUrl } from '#shared/address.ts';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Input } from '#ui-kit/components/Input.tsx';
import { InputMessage } from '#ui-kit/components/InputMessage.tsx';
import { Select } from '#ui-kit/components/Select.tsx';
import { TextArea } from '#ui-kit/components/TextArea.tsx';
import styles from './AnnouncementEditor.module.css';
import { UploadFile } from './UploadFile.tsx';

/**
 * The draft's fields that are plain text and must be filled in before saving.
 */
type TextField = 'title' | 'description' | 'buttonText' | 'url';

interface AnnouncementEditorProps {
  /**
   * Only its id is used, to find out whether the list already has this announcement.
   */
  announcementToEdit: Announcement;
  /**
   * Holds all that is typed, and is what the fields show.
   */
  draft: Announcement;
}

/** Where an announcement is written. The listed one changes only when it is saved. */
export const AnnouncementEditor = observer(({ announcementToEdit: { id }, draft }: AnnouncementEditorProps) => {
  const { t } = useTranslation();
  const { store } = useAnnouncements();
  const [isLinkWrong, setLinkWrong] = useState(false);

  const { title, description, buttonText, url } = draft;
  // The single way for the fields to write; a caller passes just the values that differ.
  const change = (values: Partial<Announcement>) => store.changeDraft(draft, values);
  // Value and handler for an input, to be spread into it. The link is excluded because its handler
  // must also withdraw the error message.
  const textField = (name: Exclude<TextField, 'url'>) => ({
    value: draft[name] ?? '',
    // An emptied field becomes undefined, not an empty string, and the value above turns undefined
    // back into an empty string so that the input stays controlled.
    onChange: ({ target }: { target: { value: string } }) => change({ [name]: target.value || undefined }),
  });

  const save = (event: FormEvent) => {
    // Without this the browser would submit the form itself and load the page anew.
    event.preventDefault();
    // A blank is easily copied along.
    change({ url: url?.trim() });
    // Checks the draft and not the url taken at render, which still has its blanks. For "
    // example.com " the change above leaves "example.com" in the draft, and that is what gets
    // checked and saved.
    if (!isLinkOf(draft)) {
      setLinkWrong(true);
      return;
    }
    // An id found in the list means an edit, any other a new announcement. The new one goes in as
    // a shallow copy, so the list does not share an object with the draft.
    if (store.findAnnouncement(id)) store.updateAnnouncement(id, draft);
    else store.appendAnnouncement({ ...draft });
    // Saved before the editor is closed by the reset. A refused link has returned earlier, so
    // neither happens then and the typed text stays on the screen.
    store.saveAnnouncements();
    store.resetAnnouncementToEdit();
  };

  const types = [
    { value: AnnouncementButtonType.PromoButton, label: t('announcements.default') },
    { value: AnnouncementButtonType.Prodamus, label: 'Prodamus' },
  ];
  // A text of blanks counts as missing: "  " trims to nothing and keeps the save button disabled.
  // Price, currency and markup are not asked for.
  const isFilledIn = [title, description, buttonText, url].every((text) => text?.trim());
  return (
    <form noValidate className={styles.editor} onSubmit={save}>
      <div className={styles.fields}>
        <Select
          id="announcement-type"
          label={t('announcements.type')}
          keepSpaceForError={false}
          options={types}
          value={types.find(({ value }) => value === draft.type)}
          onChange={({ value }) => change({ type: value })}
        />
        <Input
          id="announcement-title"
          label={t('announcements.title')}
          placeholder={t('announcements.enterTitle')}
          maxLength={100}
          required
          fullWidth
          {...textField('title')}
        />
        <TextArea
          id="announcement-text"
          label={t('announcements.text')}
          placeholder={t('announcements.enterBannerText')}
          maxLength={200}
          required
          clearable
          onReset={() => change({ description: undefined })}
          {...textField('description')}
        />
        <Input
          id="announcement-button-text"
          label={t('announcements.textButton')}
          placeholder={t('announcements.enterButtonText')}
          maxLength={40}
          required
          fullWidth
          {...textField('buttonText')}
        />
        <Input
          id="announcement-url"
          label={t('announcements.link')}
          placeholder={t('announcements.enterLink')}
          maxLength={1024}
          required
          fullWidth
          hasError={isLinkWrong}
          value={url ?? ''}
          onChange={({ target }) => {
            // Any new typing withdraws the complaint about the link; the next check comes with the
            // next save.
            change({ url: target.value || undefined });
            setLinkWrong(false);
          }}
        >
          {isLinkWrong && <InputMessage role="alert">{t('announcements.invalidUrl')}</InputMessage>}
        </Input>
        <TypeSpecificFields draft={draft} change={change} />
        <UploadFile
          // Another browser of the author knows the markup without the name.
          fileName={draft.customHtml && (draft.htmlFileName || 'HTML')}
          onChange={(file) => change({ customHtml: file?.text, htmlFileName: file?.name })}
        />
      </div>
      <div className={styles.buttons}>
        <IconButton
          id="announcement-save"
          data-stats="ui_room_banners_save"
          type="submit"
          variant="primary"
          fullWidth
          text={t('common.save')}
          disabled={!isFilledIn}
        />
        <IconButton
          id="announcement-cancel"
          data-stats="ui_room_banners_cancel"
          fullWidth
          text={t('common.cancel')}
          onClick={() => store.resetAnnouncementToEdit()}
        />
      </div>
    </form>
  );
});

/**
 * The rule depends on the type. A payment form needs a link in which getPayformHost finds a host,
 * while a promo button takes a valid URL even without its protocol. A missing url is checked as an
 * empty one.
 */
const isLinkOf = ({ type, url = '' }: Announcement) =>
  type === AnnouncementButtonType.Prodamus
    ? getPayformHost(url) !== null
    : isValidUrl(url, { protocolRequired: false });

/** In the order in which they are offered. */
const currencies = [PaymentCurrency.RUB, PaymentCurrency.USD, PaymentCurrency.EUR, PaymentCurrency.KZT].map(
  (currency) => ({ value: currency, label: currency }),
);

interface TypeSpecificFieldsProps {
  draft: Announcement;
  /**
   * The editor's own change function, so these fields write to the same draft as the others.
   */
  change(values: Partial<Announcement>): void;
}

/** What a payment form has to know. */
const TypeSpecificFields = observer(({ draft, change }: TypeSpecificFieldsProps) => {
  const { t } = useTranslation();
  // Switching the type passes on the type alone, so this component only hides the price and does
  // not clear it.
  if (draft.type !== AnnouncementButtonType.Prodamus) return null;
  // The amount is kept as a number made of the typed digits: "1 500" becomes 1500. An emptied
  // field gives 0, which is shown as an empty input with the placeholder "0", so no leading zero
  // gets in the way of typing. Ten characters at most keep it far below the limit of exact
  // integers.
  return (
    <div className={styles.price}>
      <Input
        id="announcement-amount"
        label={t('announcements.price')}
        inputMode="numeric"
        maxLength={10}
        fullWidth
        value={draft.amount || ''}
        placeholder="0"
        onChange={({ target }) => change({ amount: Number(target.value.replace(/\D/g, '')) })}
      />
      <Select
        id="announcement-currency"
        title={t('announcements.price')}
        keepSpaceForError={false}
        options={currencies}
        value={currencies.find(({ value }) => value === draft.currency)}
        onChange={({ value }) => change({ currency: value })}
      />
    </div>
  );
});
