/**
 * Lets calls with the same key share one promise. A call looks first for a settled answer that has
 * not expired, then for a running call, and runs the method only if it finds neither. The maps
 * belong to the object, or to the whole page with `shareAcrossInstances`.
 */
interface SingleFlightOptions {
  /** How long an answer serves later calls; none unless set. */
  ttlMs?: number;
  /** Whether a failure serves later calls too. */
  cacheErrors?: boolean;
  /** Whether equal calls on different objects share one request. */
  shareAcrossInstances?: boolean;
}

interface Flights {
  inFlight: Map<string, Promise<unknown>>;
  settled: Map<string, { answer: Promise<unknown>; expiresAt: number }>;
}

/** Marks an asynchronous method whose concurrent calls with equal arguments share one run. */
export function singleFlight(
  keyOf: (...args: never[]) => string = textOfArguments,
  { ttlMs = 0, cacheErrors = false, shareAcrossInstances = false }: SingleFlightOptions = {},
) {
  return <This extends object, Args extends unknown[], Answer>(
    method: (this: This, ...args: Args) => Promise<Answer>,
    context: ClassMethodDecoratorContext<This>,
  ) =>
    function (this: This, ...args: Args): Promise<Answer> {
      const argumentsKey = (keyOf as (...args: unknown[]) => string)(...args);
      // One pair of maps serves several methods, so the key names the class and method too.
      const key = `${this.constructor?.name || 'fn'}:${String(context.name)}:${argumentsKey}`;
      const { inFlight, settled } = shareAcrossInstances ? pageFlights : flightsOf(this);

      const known = settled.get(key);
      if (known && known.expiresAt > Date.now()) return known.answer as Promise<Answer>;
      const running = inFlight.get(key);
      if (running) return running as Promise<Answer>;

      const call = method.apply(this, args);
      // The time counts from settling: with `ttlMs` 5000, a call settled at 800 serves until 5800.
      const keep = () => ttlMs > 0 && settled.set(key, { answer: call, expiresAt: Date.now() + ttlMs });
      inFlight.set(key, call);
      // Handling the rejection here keeps this side branch from raising an unhandled one; callers
      // still get it from `call`.
      call.then(
        () => {
          inFlight.delete(key);
          keep();
        },
        () => {
          inFlight.delete(key);
          if (cacheErrors) keep();
        },
      );
      return call;
    };
}

const pageFlights = newFlights();
const flightsByOwner = new WeakMap<object, Flights>();

function flightsOf(owner: object): Flights {
  const flights = flightsByOwner.get(owner) ?? newFlights();
  flightsByOwner.set(owner, flights);
  return flights;
}

function newFlights(): Flights {
  return { inFlight: new Map(), settled: new Map() };
}

/**
 * JSON writes undefined in a list as null, so `(1, undefined)` and `(1, null)` share the key
 * `[1,null]`. Where that matters, pass `keyOf`.
 */
function textOfArguments(...args: unknown[]): string {
  try {
    return JSON.stringify(args);
  } catch {
    return String(args);
  }
}
