/*
 * Draws a red bin button that asks for confirmation before anything is deleted. The caller gives
 * the wording and the deletion, so the video and the timeline share the same question.
 */
import Trash2 from 'lucide-react/icons/trash-2';
import { useTranslation } from '#locales/useTranslation.ts';
import { useConfirmation } from '#ui-kit/components/ConfirmDialog.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';

interface DeleteButtonProps {
  id: string;
  disabled: boolean;
  /** What is asked first. */
  title: string;
  body: string;
  /**
   * Handed to the dialog as its accept handler; the click on the button merely opens the question.
   */
  onDelete(): Promise<void>;
}

export const DeleteButton = ({ id, disabled, title, body, onDelete }: DeleteButtonProps) => {
  const { t } = useTranslation();
  const { getConfirmation } = useConfirmation();
  // The caller's title and body are used as they are, so they must arrive translated; the two
  // answers are translated here.
  const ask = () =>
    getConfirmation({
      type: 'warn',
      title,
      body,
      acceptText: t('common.delete'),
      declineText: t('common.cancel'),
      onAccept: onDelete,
    });
  return (
    <IconButton
      id={id}
      variant="red"
      icon={<Icon of={Trash2} />}
      aria-label={t('common.delete')}
      disabled={disabled}
      onClick={ask}
    />
  );
};
