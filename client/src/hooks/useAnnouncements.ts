import { AnnouncementsService } from '#modules/Announcements/AnnouncementsService.ts';
import { useStores } from '#modules/Root/StoresContext.ts';

/** The announcements of the room or event on the page. */
export const useAnnouncements = () => AnnouncementsService.getInstance(useStores().rootStore);
