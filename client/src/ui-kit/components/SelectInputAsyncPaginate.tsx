import { useCallback, useEffect, useRef, useState } from 'react';
import { useTimeout } from '../hooks/useTimer.ts';
import { SelectInput, type SelectInputProps } from './SelectInput.tsx';
import type { SelectOption } from './SelectOptions.tsx';

export interface OptionsPage<Option> {
  options: Option[];
  hasMore?: boolean;
}

/** Brings the options that follow the loaded ones, of those that match what was searched for. */
export type LoadOptions<Option> = (search: string, loaded: readonly Option[]) => Promise<OptionsPage<Option>>;

export interface SelectInputAsyncPaginateProps<Option extends SelectOption> extends Omit<
  SelectInputProps<Option>,
  'options' | 'isLoading' | 'onOpen' | 'onSearch' | 'onReachEnd'
> {
  loadOptions: LoadOptions<Option>;
  /** Shown at first; without them the first page is loaded when the list opens, with `true` at once. */
  defaultOptions?: readonly Option[] | boolean;
  /** Milliseconds without typing before a search starts. */
  debounceTimeout?: number;
}

/** A select that loads its options page by page while they are scrolled. */
export function SelectInputAsyncPaginate<Option extends SelectOption>({
  loadOptions,
  defaultOptions,
  debounceTimeout = 0,
  ...selectProps
}: SelectInputAsyncPaginateProps<Option>) {
  const { options, isLoading, loadFirst, loadMore } = usePages(loadOptions, defaultOptions);

  const search = useRef('');
  const [searchLater] = useTimeout(
    useCallback(() => loadFirst(search.current), [loadFirst]),
    debounceTimeout,
  );

  return (
    <SelectInput
      {...selectProps}
      options={options}
      isLoading={isLoading}
      keepsArrow
      onOpen={() => {
        if (!options.length) loadFirst('');
      }}
      onSearch={(text) => {
        search.current = text;
        searchLater();
      }}
      onReachEnd={loadMore}
    />
  );
}

function usePages<Option>(loadOptions: LoadOptions<Option>, defaultOptions?: readonly Option[] | boolean) {
  const [options, setOptions] = useState<readonly Option[]>(Array.isArray(defaultOptions) ? defaultOptions : []);
  const [isLoading, setLoading] = useState(false);
  // What the next page follows. A newer search takes the place of the whole record, and late answers find it gone.
  const pages = useRef({ search: '', loaded: options, hasMore: true, isLoading: false });
  const latestLoader = useRef(loadOptions);
  useEffect(() => {
    latestLoader.current = loadOptions;
  }, [loadOptions]);

  const loadMore = useCallback(async () => {
    const current = pages.current;
    if (current.isLoading || !current.hasMore) return;
    current.isLoading = true;
    setLoading(true);
    try {
      const page = await latestLoader.current(current.search, current.loaded);
      current.loaded = [...current.loaded, ...page.options];
      current.hasMore = page.hasMore ?? false;
      if (current === pages.current) setOptions(current.loaded);
    } finally {
      current.isLoading = false;
      if (current === pages.current) setLoading(false);
    }
  }, []);

  const loadFirst = useCallback(
    (search: string) => {
      pages.current = { search, loaded: [], hasMore: true, isLoading: false };
      void loadMore();
    },
    [loadMore],
  );

  const isEager = defaultOptions === true;
  useEffect(() => {
    // oxlint-disable-next-line react/set-state-in-effect -- shows that it loads
    if (isEager) loadFirst('');
    return () => {
      pages.current = { ...pages.current, hasMore: false };
    };
  }, [isEager, loadFirst]);

  return { options, isLoading, loadFirst, loadMore: () => void loadMore() };
}
