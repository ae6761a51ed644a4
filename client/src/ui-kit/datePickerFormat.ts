/** How a date is typed in the language. */
export const getDatePickerFormat = (language: string) => (language === 'ru' ? 'DD.MM.YYYY' : 'MM/DD/YYYY');

export const getDatePickerPlaceholder = (language: string) => (language === 'ru' ? '__ . __ . ____' : '__ / __ / ____');
