/*
 * Shows the way to the statistics in one of two forms: a link to the analytics site in a new tab,
 * or a disabled button whose tooltip links to the plans page. Both share the same id, icon and
 * tracking attributes.
 */
import ChartColumn from 'lucide-react/icons/chart-column';
import { Link } from 'react-router';
import { useTranslation } from '#locales/useTranslation.ts';
import { AppRoute } from '#shared/routes.ts';
import { settings } from '../../../settings.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton, type IconButtonProps } from '#ui-kit/components/IconButton.tsx';

interface AnalyticsButtonProps extends IconButtonProps {
  /** The plan has no statistics: the button is off and says where they can be had. */
  showPlanMismatchTooltip?: boolean;
}

export const AnalyticsButton = ({ showPlanMismatchTooltip = false, ...props }: AnalyticsButtonProps) => {
  const { t } = useTranslation();
  const label = t('common.analytics');
  // The const assertion keeps 'clear' a literal type instead of widening it to string.
  const look = {
    id: 'analytics',
    subVariant: 'clear',
    icon: <Icon of={ChartColumn} />,
    'data-stats': 'ui_header_click_analytics',
    'data-goal': 'analytics_header',
  } as const;

  if (showPlanMismatchTooltip) {
    const advice = (
      <>
        {t('common.analyticsDisabledTooltipLine1')}{' '}
        <Link to={AppRoute.Plans}>{t('common.analyticsDisabledTooltipLinkText')}</Link>
      </>
    );
    // The tooltip holds the advice here, so the name goes into aria-label. The tooltip is
    // interactive and hides with a delay, because people have to reach the link in it. Props come
    // last and can override even disabled.
    return (
      <IconButton
        {...look}
        disabled
        aria-label={label}
        tooltip={advice}
        tooltipProps={{ isInteractive: true, delayHide: 100, closeOnOutsideClick: false }}
        {...props}
      />
    );
  }
  return (
    <IconButton
      {...look}
      as="a"
      tooltip={label}
      href={settings.analyticsSite}
      target="_blank"
      rel="noreferrer"
      {...(props as IconButtonProps<'a'>)}
    />
  );
};
