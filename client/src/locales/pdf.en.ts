/**
 * English labels for the PDF viewer; pageOf needs the total.
 */
export default {
  rotate: 'Rotate',
  pageOf: 'of {{total}}',
  sidebarHideButton: 'Hide document pages',
  sidebarShowButton: 'Show document pages',
  nextPage: 'Next page',
  prevPage: 'Previous page',
};
