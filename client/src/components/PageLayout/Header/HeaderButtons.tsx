/*
 * Header buttons that bring their own look, texts and tracking, while the caller's props are
 * spread over the defaults. They read sizes and the sign-in state from the stores, so they follow
 * a change of view or account. None of them keeps state of its own.
 */
import CircleQuestionMark from 'lucide-react/icons/circle-question-mark';
import LogIn from 'lucide-react/icons/log-in';
import Plug from 'lucide-react/icons/plug';
import { observer } from 'mobx-react-lite';
import { Link, useLocation } from 'react-router';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { getSignInUrl } from '#shared/address.ts';
import { isIframe } from '#shared/clientInfo.ts';
import { settings } from '../../../settings.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton, type IconButtonProps } from '#ui-kit/components/IconButton.tsx';
import { NotWhiteLabelIFrame } from '../../Common/Visibility/Visibility.tsx';
import { useStatsPlace } from './useStatsPlace.ts';

/** Leads a guest to sign in and back to this page. A frame keeps the page, and the guest's role in it. */
export const LogInButton = observer((props: Partial<IconButtonProps<typeof Link>>) => {
  const { t } = useTranslation();
  const { uiStore } = useStores();
  // The way back follows the address.
  useLocation();
  // Serves as text and tooltip alike, so the button still explains itself when the compact view
  // hides the text. The address is set after the caller's props and can't be overridden, unlike
  // the rest.
  const label = t('auth.signInAccount');

  return (
    <IconButton
      as={Link}
      id="login"
      variant="primary"
      size={uiStore.isCompact ? 'small' : 'large'}
      icon={<Icon of={LogIn} />}
      text={label}
      hideText={uiStore.isMobileDeviceOrCompactView}
      tooltip={label}
      target={isIframe() ? '_blank' : undefined}
      {...props}
      to={getSignInUrl()}
    />
  );
});

export const KnowledgeBaseButton = observer((props: IconButtonProps<'a'>) => {
  const { t } = useTranslation();
  const { uiStore } = useStores();
  // The place becomes the prefix of the tracking name, and the goal is set only within a space:
  // undefined leaves the attribute out.
  const { place, isInSpace } = useStatsPlace();
  return (
    <NotWhiteLabelIFrame>
      <IconButton
        as="a"
        id="knowledge-base"
        subVariant="clear"
        size={uiStore.isCompact ? 'small' : 'large'}
        icon={<Icon of={CircleQuestionMark} />}
        tooltip={t('common.helpCenter')}
        href={settings.helpSite}
        target="_blank"
        rel="noreferrer"
        data-stats={`${place}_knowledge_base`}
        data-goal={isInSpace ? 'help_centre_space' : undefined}
        {...props}
      />
    </NotWhiteLabelIFrame>
  );
});

/**
 * Only raises a flag in uiStore. The dialog itself is rendered by UserControls in the desktop
 * header, so that has to be on the page for anything to open.
 */
export const IntegrationButton = observer((props: IconButtonProps) => {
  const { t } = useTranslation();
  const { authStore, uiStore } = useStores();
  // Comes after the hooks, which have to run for guests too.
  if (!authStore.isUser) return null;
  return (
    <IconButton
      id="integration"
      subVariant="clear"
      icon={<Icon of={Plug} />}
      tooltip={t('common.integration')}
      onClick={() => uiStore.setIsIntegrationDialogOpen(true)}
      data-stats="ui_rooms_integration"
      {...props}
    />
  );
});
