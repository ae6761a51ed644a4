import {
  createContext,
  type Dispatch,
  type ReactNode,
  type SetStateAction,
  useCallback,
  useContext,
  useEffect,
} from 'react';

const HoldRowContext = createContext<(() => () => void) | null>(null);

interface HoldableRowProps {
  rowKey: string;
  /** Of the list, which keeps this row drawn whatever becomes of it. */
  setHeldKey: Dispatch<SetStateAction<string | null>>;
  children: ReactNode;
}

/** A row of a list that moves: a menu that is opened from it would go with it, and the next click hit what lies below. */
export const HoldableRow = ({ rowKey, setHeldKey, children }: HoldableRowProps) => {
  const hold = useCallback(() => {
    setHeldKey(rowKey);
    return () => setHeldKey((key) => (key === rowKey ? null : key));
  }, [rowKey, setHeldKey]);
  return <HoldRowContext value={hold}>{children}</HoldRowContext>;
};

/** Keeps the row around a menu while that is shown. */
export function useHeldRow(isShown: boolean) {
  const hold = useContext(HoldRowContext);
  useEffect(() => (isShown ? hold?.() : undefined), [isShown, hold]);
}
