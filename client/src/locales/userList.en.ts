/**
 * English texts for the participant list: devices in use, roles, access to the demo and drawing.
 * `user` speaks of one person and `group` of many; `demoPermission` is a text in the first but an
 * object of texts in the second. No plural is picked from a number, so the caller passes the
 * fitting word as well: `numberOfUsers` 3 and `participants` 'participants' make 'Allowed for 3
 * participants'. A placeholder that gets no value leaves an empty place in the sentence.
 */
export default {
  turnOffAllCameras: 'Turn off all cameras',
  turnOffAllMicrophones: 'Turn off all microphones',
  working: 'enabled {{ withActiveDevices }}/{{ all }}',
  extraMenuTitle: 'Extra settings',
  user: {
    sessionRole: 'Session role',
    giveModeratorRole: 'Assign as moderator',
    revokeModeratorRole: 'Revoke moderator role',
    giveSpeakerRole: 'Assign as speaker',
    revokeSpeakerRole: 'Revoke speaker role',
    demoPermission: 'Access to the demo',
    givePermissionForDemo: 'Give access',
    revokePermissionForDemo: 'Revoke access',
  },
  group: {
    sessionRolesTitle: 'Session roles',
    revokeAllRoles: 'Revoke all roles',
    demoPermissionTitle: 'Access to the demo',
    revokeAllDemoPermissions: 'Revoke all permissions',
    demoSettings: 'Demo settings',
    sessionRoles: {
      notAssigned: 'Not assigned',
      assignedFor: '{{ assigned }} for {{ numberOfUsers }} {{ participants }}',
    },
    demoPermission: {
      allowedForAll: 'Allowed for all',
      administratorsAndModeratorsOnly: 'Administrators only',
      allowedFor: 'Allowed for {{ numberOfUsers }} {{ participants }}',
    },
    remoteDrawing: {
      hint: 'Manage participants with drawing access',
      badge: 'Drawing: {{ count }}',
      menuTitle: 'Drawing on the demonstration screen',
      menuSubtitle: 'Currently in use: {{ count }}',
      finishDrawing: 'Finish drawing for participants',
      eraseDrawing: "Erase participants' drawings",
    },
  },
  emptyRequest: {
    title: 'No new requests',
    subtitle: 'Waiting room requests, drawing permission, remote control, and breakout room requests window',
  },
};
