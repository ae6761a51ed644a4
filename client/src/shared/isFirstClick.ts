/**
 * The second click of a double one was meant for what stood there until the first: it may be another button by now, or
 * another person's. Keys press with a count of 0, which is a first click.
 */
export const isFirstClick = ({ detail }: Pick<MouseEvent, 'detail'>) => detail <= 1;
