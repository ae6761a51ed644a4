/**
 * What a page sends is checked before the host acts on it, so that a wrong value fails its own request and nothing else.
 * A check answers the value with its type, and of a record only the fields that were asked for.
 */
export type Check<Value> = (value: unknown, name: string) => Value;

export const aText: Check<string> = (value, name) => expected(typeof value === 'string', value, name, 'a text');
export const aNumber: Check<number> = (value, name) => expected(Number.isFinite(value), value, name, 'a number');
export const aBoolean: Check<boolean> = (value, name) =>
  expected(typeof value === 'boolean', value, name, 'true or false');
export const aDate: Check<Date> = (value, name) =>
  expected(value instanceof Date && !Number.isNaN(value.getTime()), value, name, 'a date');

export const optional =
  <Value>(check: Check<Value>): Check<Value | undefined> =>
  (value, name) =>
    value === undefined || value === null ? undefined : check(value, name);

export const oneOf =
  <Value extends string>(...allowed: Value[]): Check<Value> =>
  (value, name) =>
    expected(allowed.includes(value as Value), value, name, `one of ${allowed.join(', ')}`);

export const listOf =
  <Item>(item: Check<Item>): Check<Item[]> =>
  (value, name) =>
    expected<unknown[]>(Array.isArray(value), value, name, 'a list').map((each) => item(each, name));

export const aRecord =
  <Fields extends object>(fields: { [Name in keyof Fields]: Check<Fields[Name]> }): Check<Fields> =>
  (value, name) => {
    const record = expected<Record<string, unknown>>(isRecord(value), value, name, 'a record');
    const entries = Object.entries<Check<unknown>>(fields);
    return Object.fromEntries(entries.map(([field, check]) => [field, check(record[field], field)])) as Fields;
  };

/** A record whose other fields pass on as they are. */
export const aRecordWith =
  <Whole extends object>(fields: { [Name in keyof Whole]?: Check<Whole[Name]> }): Check<Whole> =>
  (value, name) => ({ ...(value as Whole), ...aRecord(fields as Record<string, Check<unknown>>)(value, name) });

/** Any record of texts and further records. */
export const aTable = <Table>(value: unknown, name: string) =>
  expected<Table>(isRecord(value), value, name, 'a record');

const isRecord = (value: unknown) => typeof value === 'object' && value !== null && !Array.isArray(value);

function expected<Value>(isExpected: boolean, value: unknown, name: string, what: string) {
  if (!isExpected) throw new TypeError(`Wrong request: ${name} must be ${what}`);
  return value as Value;
}
