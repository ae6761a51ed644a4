import { getBrandConfig } from './getBrandConfig.ts';

/** What a phone field begins with: the known number in international form, else the calling code of the brand's country. */
export function getInitialPhone(known = ''): string {
  const digits = known.trim().replace(/^\+/, '');
  return digits ? `+${digits}` : { RU: '+7', US: '+1' }[getBrandConfig().phoneDefaultCountry];
}
