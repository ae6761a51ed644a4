/*
 * Creates a named link with a role, or changes an existing one. The `link` prop seeds the form's
 * values, and its id decides whether saving updates or creates. While the person types, the form
 * validates the name, and the watched values feed the avatar and the check for changes that
 * enables the save button. After saving, the list is fetched again and `linkToEdit` in the shared
 * context is cleared, which takes the form off the screen.
 */
import { observer } from 'mobx-react-lite';
import { Controller, useForm, useWatch } from 'react-hook-form';
import { useTranslation } from '#locales/useTranslation.ts';
import { isRoomAdminRole, RoomRole } from '#shared/roles.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { RoomType } from '#shared/rooms.ts';
import { Avatar } from '#ui-kit/components/Avatar.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { NewInput } from '#ui-kit/components/NewInput.tsx';
import { RadioButton } from '#ui-kit/components/RadioButton.tsx';
import { type LinkToEdit, useInvitesAndRoles } from '../InvitesAndRolesContext.ts';
import styles from './EditParticipantRoleLink.module.css';

/**
 * Both bounds are inclusive and apply to the trimmed name: 2 and 100 pass, 1 and 101 do not.
 * `length` counts UTF-16 units, so a single emoji can already count as 2.
 */
const MIN_LENGTH = 2;
const MAX_LENGTH = 100;

/** The name and the role that a link gives. */
export const EditParticipantRoleLink = observer(({ link }: { link: LinkToEdit }) => {
  const { t } = useTranslation();
  const { accessLinks, setLinkToEdit } = useInvitesAndRoles();
  const roles = useRoles();
  const { name, role } = link;
  // The default values are taken at the first render only, so showing another link needs a new
  // mount of the form. Mode `all` validates on change and on blur, which keeps `isValid` current
  // for the save button.
  const { control, formState, handleSubmit, register } = useForm({ mode: 'all', defaultValues: { name, role } });
  const { isSubmitting, isValid } = formState;
  const typed = useWatch({ control });
  // `useWatch` types its values as possibly missing, hence the fallback. The name is trimmed just
  // as `save` trims it, so typing " Anna " over "Anna" is no change and leaves the button
  // disabled.
  const typedName = typed.name?.trim() ?? '';
  // A new link arrives with an empty name. This only picks the buttons and their texts; `save`
  // goes by the id.
  const isExisting = Boolean(link.name);
  const isChanged = typedName !== name || typed.role !== role;

  // Returns `true` for a valid name, else the message that the field shows. For example, "  A "
  // trims to one character and gets the message about the minimum, although four were typed.
  const checkName = (text: string) => {
    const { length } = text.trim();
    if (length < MIN_LENGTH) return t('usersRoles.participantNameMinLength', { value: MIN_LENGTH });
    return length <= MAX_LENGTH || t('usersRoles.participantNameMaxLength', { value: MAX_LENGTH });
  };

  // `handleSubmit` calls this only when validation passes. `isSubmitting` stays true until the
  // promise settles, and meanwhile the form is inert, so a second submit can't start from it.
  const save = handleSubmit(async (wanted) => {
    const change = { name: wanted.name.trim(), role: wanted.role };
    const saved = link.id
      ? await accessLinks.updateAccessLink({ linkId: link.id, ...change })
      : await accessLinks.createCallAccessLink(change);
    // The dialog may have been closed while the request was under way, and then there is no list
    // to refresh.
    if (saved && accessLinks.isDialogOpen) await accessLinks.fetchAccessLinks();
    // The next link may be open by now.
    setLinkToEdit((current) => (current === link ? null : current));
  });

  return (
    <form className={styles.form} inert={isSubmitting} onSubmit={(event) => void save(event)}>
      <Avatar className={styles.avatar} fixedSize avatarSize={70} userName={typedName} showDefaultImage={false}>
        {!typedName && '- -'}
      </Avatar>
      <Controller
        control={control}
        name="name"
        rules={{ validate: checkName }}
        render={({ field, fieldState }) => (
          <NewInput
            {...field}
            id="add-participant-link-name"
            variant="large"
            fullWidth
            // oxlint-disable-next-line jsx-a11y/no-autofocus -- the person has opened the form to fill it in
            autoFocus
            autoComplete="off"
            label={t('usersRoles.participantName')}
            placeholder={t('usersRoles.enterParticipantName')}
            hint={t('usersRoles.participantNameHint')}
            error={fieldState.error?.message}
            state={fieldState.error && 'error'}
            showClearButton
            onClear={() => field.onChange('')}
          />
        )}
      />
      <fieldset className={styles.roles}>
        <legend>{t('usersRoles.linkRole')}</legend>
        <div className={styles.choices}>
          {roles.map(({ id, value, text }) => (
            <RadioButton key={id} id={id} value={value} label={t(text)} {...register('role')} />
          ))}
        </div>
      </fieldset>
      <div className={styles.buttons}>
        {isExisting && (
          <IconButton
            id="cancel-participant-role-link-edit"
            text={t('common.cancel')}
            onClick={() => setLinkToEdit(null)}
          />
        )}
        <IconButton
          id="save-participant-role-link"
          type="submit"
          variant="primary"
          className={styles.save}
          text={t(isExisting ? 'common.saveChanges' : 'usersRoles.createLinkWithRole')}
          disabled={!isValid || isSubmitting || accessLinks.isBusy || (isExisting && !isChanged)}
        />
      </div>
    </form>
  );
});

/** Only webinars have speakers, and only administrators let others moderate. */
function useRoles() {
  // Gives the radio buttons of the form, in the order shown. An administrator in a webinar gets
  // speaker and co-moderator, an administrator in a conference only co-moderator, and anyone else
  // in a webinar only speaker. Until `roomInfo` is there, the room doesn't count as a webinar.
  const { roomStore, spaceStore } = useStores();
  const { accessLinks } = useInvitesAndRoles();
  // Either right is enough: a role of administrator in this room, or administration of the whole
  // space.
  const isAdmin = isRoomAdminRole(roomStore.room?.roleInRoom) || spaceStore.isSpaceAdmin;
  return [
    ...(accessLinks.roomInfo?.type === RoomType.Webinar
      ? [{ id: 'check-speaker-role', value: RoomRole.Speaker, text: 'common.speaker' } as const]
      : []),
    ...(isAdmin
      ? [{ id: 'check-co-moderator-role', value: RoomRole.CoModerator, text: 'common.coModerator' } as const]
      : []),
  ];
}
