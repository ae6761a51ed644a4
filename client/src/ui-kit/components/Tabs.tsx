import {
  Children,
  type ComponentPropsWithRef,
  isValidElement,
  type ReactElement,
  type ReactNode,
  useId,
  useState,
} from 'react';
import { ButtonSelect, type ButtonSelectProps } from './ButtonSelect.tsx';
import type { IconButtonProps } from './IconButton.tsx';
import { Portal } from './Portal.tsx';
import styles from './Tabs.module.css';
import { TabsHeader } from './TabsHeader.tsx';

export interface TabProps {
  id?: string;
  header?: ReactNode;
  children?: ReactNode;
  /** Of the button in the "tabs-select" variant. */
  tooltip?: ReactNode;
  tooltipProps?: IconButtonProps['tooltipProps'];
  /** Handed to `onTabChange`. */
  'data-value'?: string;
  'data-stats'?: StatsId;
  [data: `data-${string}`]: string | undefined;
}

/** Says what a tab is; `Tabs` draws it. */
export const Tab: (props: TabProps) => ReactNode = () => null;

type TabChild = ReactElement<TabProps> | false | null | undefined;

interface TabsProps extends Omit<ComponentPropsWithRef<'div'>, 'children'> {
  children?: TabChild | readonly (TabChild | readonly TabChild[])[];
  onTabChange?(index: number, value?: string): void;
  /** After the titles. */
  controls?: ReactNode;
  /** "tabs-select" makes the header a row of buttons. */
  variant?: 'tabs-select';
  buttonSelectProps?: Partial<ButtonSelectProps>;
  /** The id of the tab that is shown first. */
  initialTab?: string;
  /** The element that shows the content, instead of the place under the header. */
  contentElementId?: string;
  /** Takes no clicks. */
  disabled?: boolean;
}

/** Switches between the contents of its `Tab` children. */
export const Tabs = ({
  children,
  onTabChange,
  controls,
  variant,
  buttonSelectProps,
  initialTab,
  contentElementId,
  disabled = false,
  className = '',
  ...rootProps
}: TabsProps) => {
  const tabs = Children.toArray(children as ReactNode)
    .filter((child) => isValidElement<TabProps>(child))
    .map((child) => child.props);
  const indexOf = (id?: string) => (id === undefined ? -1 : tabs.findIndex((tab) => tab.id === id));

  const [picked, setPicked] = useState(() => {
    const index = Math.max(indexOf(initialTab), 0);
    return { id: tabs[index]?.id, index };
  });
  // Tabs may come and go: the picked one stays in view, and where it went the last one takes its place.
  const found = indexOf(picked.id);
  const current = found >= 0 ? found : Math.min(picked.index, tabs.length - 1);

  const pick = (index: number, value?: string) => {
    setPicked({ id: tabs[index]?.id, index });
    onTabChange?.(index, value);
  };

  const baseId = useId();
  const headerProps = { tabs, current, baseId, onChange: pick };
  const isSelect = variant === 'tabs-select';
  const titleId = isSelect ? `${buttonIdOf(tabs[current], current)}-icon-button` : `${baseId}-${current}`;
  const content = tabs[current] && (
    <div role="tabpanel" aria-labelledby={titleId} className={styles.content}>
      {tabs[current].children}
    </div>
  );
  return (
    <div {...rootProps} inert={disabled} className={`${styles.root} ${disabled ? styles.disabled : ''} ${className}`}>
      {isSelect ? (
        <TabsHeaderWithSelect {...headerProps} buttonSelectProps={buttonSelectProps} />
      ) : (
        <TabsHeader {...headerProps} controls={controls} />
      )}
      {contentElementId ? <Portal hostElementId={contentElementId}>{content}</Portal> : content}
    </div>
  );
};

export interface TabsHeaderProps {
  tabs: readonly TabProps[];
  current: number;
  /** Ids of the titles start with it. */
  baseId: string;
  onChange(index: number, value?: string): void;
}

const buttonIdOf = (tab: TabProps | undefined, index: number) => `tab-button-${tab?.id ?? index}`;

const TabsHeaderWithSelect = ({
  tabs,
  current,
  onChange,
  buttonSelectProps,
}: TabsHeaderProps & Pick<TabsProps, 'buttonSelectProps'>) => {
  const options = tabs.map((tab, index) => ({
    id: buttonIdOf(tab, index),
    text: tab.header,
    value: String(index),
    tooltip: tab.tooltip,
    tooltipProps: tab.tooltipProps,
    dataStats: tab['data-stats'],
    dataStatsValue: tab['data-stats-value'],
    selected: index === current,
  }));
  return (
    <div className={styles.select}>
      <ButtonSelect
        variant="space-equal"
        {...(buttonSelectProps as Partial<ButtonSelectProps<(typeof options)[number]>>)}
        options={options}
        onChange={(option) => onChange(Number(option.value))}
      />
    </div>
  );
};
