import * as v from 'valibot';

// What another person's client wrote is `unknown` until a schema made of these has read it, once, where it comes in.
// Types are inferred from the schemas.

/** The value as the schema has it. Null when it makes no sense, which is told once, by the kind of the record. */
export function readFromOthers<Output>(kind: string, schema: Schema<Output>, value: unknown): Output | null {
  const result = v.safeParse(schema, value);
  if (result.success) return result.output;
  reportDropped(kind, 1);
  return null;
}

/** A field that counts as absent when it is anything else. */
export function maybe<const Field extends v.GenericSchema>(schema: Field) {
  return v.fallback(v.optional(schema), undefined);
}

/** A field that has this value when it is absent or anything else. */
export function orElse<const Field extends v.GenericSchema>(schema: Field, value: v.InferOutput<Field>) {
  return v.fallback(schema, value as never);
}

/** A text that is drawn: what is longer is cut. */
export function text(maxLength: number) {
  return v.pipe(
    v.string(),
    v.transform((value) => value.slice(0, maxLength)),
  );
}

/** One of the values of an enumeration. */
export function oneOf<const Value extends string>(values: Readonly<Record<string, Value>>) {
  return v.picklist(Object.values(values));
}

/** A record with these fields. Newer clients send more: what is not named here passes as it is. */
export function record<const Fields extends v.ObjectEntries>(
  fields: Fields,
): Schema<v.InferOutput<v.ObjectSchema<Fields, undefined>>> {
  return v.pipe(v.custom<object>(isRecord), v.looseObject(fields), v.transform(withoutAbsent)) as never;
}

/** A list of which the items that make no sense are left out, and those beyond a sane number. */
export function listOf<Item>(kind: string, item: Schema<Item>, maxLength = 1000): Schema<Item[]> {
  return v.pipe(
    v.array(v.unknown()),
    v.transform((values) => {
      const results = values.slice(0, maxLength).map((value) => v.safeParse(item, value));
      const items = results.flatMap((result) => (result.success ? [result.output] : []));
      if (items.length < values.length) reportDropped(kind, values.length - items.length);
      return items;
    }),
  );
}

/** Switches by name. One that is no boolean is off. */
export function switches<const Name extends string>(names: readonly Name[]) {
  const fields = Object.fromEntries(names.map((name) => [name, orElse(v.boolean(), false)]));
  return record(fields) as unknown as Schema<Record<Name, boolean>>;
}

/** The log listens here: this file knows none. */
export function onDropped(listener: typeof reportDropped) {
  reportDropped = listener;
}

export type Schema<Output> = v.GenericSchema<unknown, Output>;

let reportDropped: (kind: string, count: number) => void = () => {};

export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** So that a field that counts as absent does not overwrite a known one where records are merged. */
const withoutAbsent = (fields: object) =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined));
