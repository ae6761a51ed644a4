/** Local storage: the beginning of the key under which the ticket of one room is kept. The room's id follows. */
export const TICKET_KEY = 'waiting-room-ticket-';
