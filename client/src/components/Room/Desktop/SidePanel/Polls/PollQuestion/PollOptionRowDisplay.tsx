/*
 * Draws one numbered answer of a poll, either as bare text or as the label of a checkbox or radio
 * button. Selection and highlight are decided by the caller; the row just shows them and reports a
 * choice through onSelectChange.
 */
import type { PollOptionDto } from '#chat/boundary.ts';
import { Checkbox } from '#ui-kit/components/Checkbox.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { RadioButton } from '#ui-kit/components/RadioButton.tsx';
import type { OptionHighlight } from './getOptionHighlight.ts';
import styles from './PollOptionRowDisplay.module.css';

interface PollOptionRowDisplayProps {
  index: number;
  option: PollOptionDto;
  isMultiselect?: boolean;
  isSelected?: boolean;
  isDisabled?: boolean;
  highlight?: OptionHighlight;
  /** Leaves the text alone. */
  hideControl?: boolean;
  onSelectChange?(isSelected: boolean): void;
}

/** An answer to choose, or to look at. */
export const PollOptionRowDisplay = ({
  index,
  option,
  isMultiselect = false,
  isSelected = false,
  isDisabled = false,
  highlight,
  hideControl = false,
  onSelectChange,
}: PollOptionRowDisplayProps) => {
  // Built once for both forms, so an answer looks the same with and without its control. The
  // highlight picks the style and is also exposed as a data attribute.
  const text = (
    <FigmaTypography className={`${styles.box} ${highlight ? styles[highlight] : ''}`} data-highlight={highlight}>
      <span className={styles.number}>{index + 1}.</span>
      <span>{option.option}</span>
    </FigmaTypography>
  );
  if (hideControl) return text;

  const control = { label: text, checked: isSelected, disabled: isDisabled, className: styles.row };
  const id = `poll-option-${option.id}`;
  if (isMultiselect) {
    return <Checkbox {...control} id={id} onChange={(event) => onSelectChange?.(event.target.checked)} />;
  }
  // The shared name makes the answers one group; a radio button reports being chosen, never being
  // left.
  return (
    <RadioButton
      {...control}
      data-testid={`${id}-radio`}
      name="poll-option-vote"
      value={option.id}
      onChange={() => onSelectChange?.(true)}
    />
  );
};
