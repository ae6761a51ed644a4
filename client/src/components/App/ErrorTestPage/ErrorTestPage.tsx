/** Fails while it is drawn, so that people can see what the application does then. */
export default function ErrorTestPage(): never {
  throw new Error('ErrorTestPage');
}
