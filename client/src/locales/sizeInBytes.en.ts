/**
 * Size units in rising order, from 'Bytes' at index 0 to 'ZB' at 7.
 */
export default ['Bytes', 'KB', 'MB', 'GB', 'TB', 'PB', 'EB', 'ZB'];
