/**
 * Builds the addresses of the backgrounds and colour filters under a base address, and holds the
 * preset colours. A background's file name must be a number, because its thumbnail is found by
 * that number: 205.mp4 leads to 0205.jpg.
 */
export type BackgroundKind = 'image' | 'video';

const backgrounds = {
  image: { folder: 'images', first: 100, count: 7, extension: 'jpg' },
  video: { folder: 'videos', first: 200, count: 10, extension: 'mp4' },
};

/** The backgrounds that everybody has. */
export function getDefaultBackgroundUrls(kind: BackgroundKind, baseUrl: string): string[] {
  const { folder, first, count, extension } = backgrounds[kind];
  // Numbers run on from the first: seven images from 100 are 100.jpg to 106.jpg.
  return Array.from({ length: count }, (_, index) => `${baseUrl}/esdk/${folder}/${first + index}.${extension}`);
}

/** A small picture of such a background. */
export const getThumbnailUrl = (url: string) => url.replace(/(\d+)\.\w+$/, '0$1.jpg');

/**
 * Filters count from 1 to 20, hence the added one.
 */
export const getColorFilters = (baseUrl: string) =>
  Array.from({ length: 20 }, (_, index) => ({
    url: `${baseUrl}/esdk/filters/cs_${index + 1}.cube`,
    thumbnail: `${baseUrl}/esdk/filters/images/${index + 1}.jpg`,
  }));

export const backgroundPresetColors = [
  '#1684F6',
  '#F2623E',
  '#FDC73C',
  '#FFFFFF',
  '#D4D4D4',
  '#4F5A6B',
  '#309FB1',
  '#3F8EF8',
  '#A240F7',
  '#FB6A71',
];

/** "#ff8000" as one number. */
export const parseHexColor = (color: string) => Number.parseInt(color.trim().slice(1), 16);
