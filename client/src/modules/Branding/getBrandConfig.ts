import { getClientBrand } from '#shared/deployment.ts';
import { type BrandConfig, brandConfigs } from './brandConfigs.ts';

/** The current brand's record: the same object at every call. */
export function getBrandConfig(): BrandConfig {
  const brand = getClientBrand();
  // The name comes from the page's address: "constructor" must not find what every object inherits.
  if (!Object.hasOwn(brandConfigs, brand)) throw new Error('Unknown Domain');
  return brandConfigs[brand as keyof typeof brandConfigs];
}
