import type { Dispatch, SetStateAction } from 'react';
import type { AccessLinks } from '#modules/AccessLinks/AccessLinks.ts';
import { RoomRole } from '#shared/roles.ts';
import { createStrictContext } from '#shared/createStrictContext.ts';

/** What the parts of the dialog share. */
export interface InvitesAndRoles {
  accessLinks: AccessLinks;
  /** Null while the list is shown. */
  linkToEdit: LinkToEdit | null;
  setLinkToEdit: Dispatch<SetStateAction<LinkToEdit | null>>;
  copyLinkToClipboard(linkId: string): Promise<void>;
  isListShown: boolean;
  toggleListVisibility(): void;
}

export interface LinkToEdit {
  /** A new link has none yet. */
  id?: string;
  name: string;
  role: RoomRole;
}

export const [useInvitesAndRoles, InvitesAndRolesProvider] = createStrictContext<InvitesAndRoles>();

/** The roles that a link can give. */
export const roleTexts: Partial<Record<RoomRole, 'common.speaker' | 'common.coModerator'>> = {
  [RoomRole.Speaker]: 'common.speaker',
  [RoomRole.CoModerator]: 'common.coModerator',
};
