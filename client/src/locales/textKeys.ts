import type en from './en.ts';

type Table = typeof en;

/** The path of every text and of every object of texts. */
export type TextKey = { [Group in keyof Table & string]: Group | PathsBelow<Group, Table[Group]> }[keyof Table &
  string];

/**
 * Checks a key that is written out, and lets one through that is only known at run time (a `string`, or a template with
 * a `string` in it).
 */
export type CheckedKey<Key extends string> =
  Record<never, never> extends Record<Key, 1> ? Key : Key extends TextKey ? Key : never;

/** What the tables hold at a path: a text, a list or an object of texts. */
export type TextAt<Key extends string> = string extends Key ? unknown : ValueAt<Table, Key>;

type PathsBelow<Path extends string, Value> = Value extends string | readonly unknown[]
  ? never
  : keyof Value extends never
    ? `${Path}.${string}`
    : { [Key in keyof Value & string]: `${Path}.${Key}` | PathsBelow<`${Path}.${Key}`, Value[Key]> }[keyof Value &
        string];

type ValueAt<Value, Path extends string> = Path extends keyof Value
  ? Value[Path]
  : Path extends `${infer Key}.${infer Rest}`
    ? Key extends keyof Value
      ? ValueAt<Value[Key], Rest>
      : unknown
    : unknown;
