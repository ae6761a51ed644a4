/** The access links of one room, as the invites dialog lists them. */
export class AccessLinks {}
