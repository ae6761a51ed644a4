import { createContext, useContext } from 'react';

/** A context that has no default: reading it outside its provider is a mistake and says so. */
export function createStrictContext<Value>() {
  const Context = createContext<Value | null>(null);

  function useCtx(): Value {
    const value = useContext(Context);
    if (!value) throw new Error('useCtx must be inside a Provider with a value');
    return value;
  }

  return [useCtx, Context.Provider] as const;
}
