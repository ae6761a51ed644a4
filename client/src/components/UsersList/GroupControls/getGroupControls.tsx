/*
 * Chooses the buttons for the head of a group by its type and the viewer's role. Each button
 * decides for itself whether it has something to show.
 */
import { ParticipantsGroupType } from '../participantsGroups.ts';
import { GroupExtraMenuButton } from './GroupExtraMenuButton.tsx';
import { RemoteDrawingMenuButton } from './RemoteDrawingMenuButton.tsx';
import { TurnOffAllCamerasButton, TurnOffAllMicrophonesButton } from './TurnOffAllButtons.tsx';

/** What the viewer may do to all people of a group at once. */
export function getGroupControls(groupType: ParticipantsGroupType, isModerator: boolean) {
  // Raised hands get no controls, whoever is looking.
  if (groupType === ParticipantsGroupType.RaisedHands) return null;
  // Those who don't moderate can still deal with people drawing on what they share.
  if (!isModerator) return <RemoteDrawingMenuButton groupType={groupType} />;
  return (
    <>
      <GroupExtraMenuButton groupType={groupType} />
      <RemoteDrawingMenuButton groupType={groupType} />
      <TurnOffAllCamerasButton groupType={groupType} />
      <TurnOffAllMicrophonesButton groupType={groupType} />
    </>
  );
}
