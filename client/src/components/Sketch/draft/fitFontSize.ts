const PRECISION = 0.1;

/** Gives a field the largest font, in pixels, with which all of its text is seen; the smallest when even that is too large. */
export function fitFontSize(field: HTMLTextAreaElement, { min, max }: { min: number; max: number }): number {
  const { clientWidth: width, clientHeight: height } = field;
  const ownHeight = field.style.height;
  // Only so its scrolled height is that of the text.
  field.style.height = '0px';
  const fits = (size: number) => {
    field.style.fontSize = `${size}px`;
    return field.scrollHeight <= height && field.scrollWidth <= width;
  };
  let [fitting, tooLarge] = [min, max];
  if (fits(max)) fitting = max;
  else {
    while (tooLarge - fitting > PRECISION) {
      const middle = (fitting + tooLarge) / 2;
      if (fits(middle)) fitting = middle;
      else tooLarge = middle;
    }
  }
  field.style.fontSize = `${fitting}px`;
  field.style.height = ownHeight;
  return fitting;
}
