/*
 * Draws the small pictures for the kinds of answers. Each puts its content on the same card, whose
 * grid is 136 by 90 whatever size it is shown at, so the coordinates inside hold for every width
 * and height.
 */
import type { ReactNode } from 'react';
import type { ChatIconProps } from './icons.tsx';

/** Three rows, the first two of them marked. */
export const MultipleAnswerIllustration = (props: ChatIconProps) => (
  <Card {...props}>
    <Answers marked={2} color="#163498" />
  </Card>
);

/** Three rows, the first one marked. */
export const OneAnswerIllustration = (props: ChatIconProps) => (
  <Card {...props}>
    <Answers marked={1} color="#23BE33" />
  </Card>
);

/** A text field with a beginning in it. */
export const OpenEndedAnswerIllustration = (props: ChatIconProps) => (
  <Card {...props}>
    <rect x="14" y="30" width="108" height="30" rx="6" fill="white" />
    <g fill="#060A2D" opacity="0.4">
      <rect x="22" y="43" width="22" height="4" rx="2" />
      <rect x="48" y="43" width="34" height="4" rx="2" />
      <circle cx="88" cy="45.5" r="1.5" />
      <circle cx="93" cy="45.5" r="1.5" />
      <circle cx="98" cy="45.5" r="1.5" />
    </g>
  </Card>
);

/** `fill` is the colour of the outline; without one there is none. */
const Card = ({ className, fill = '', width = 136, height = 90, style, children }: Drawing) => (
  <svg aria-hidden viewBox="0 0 136 90" className={className} style={{ ...style, width, height }}>
    <rect x="1" y="1" width="134" height="88" rx="10" fill="#A4ADFF" stroke={fill || 'none'} strokeWidth="2" />
    {children}
  </svg>
);

/**
 * The children are painted after the card's background and therefore lie on top of it.
 */
interface Drawing extends ChatIconProps {
  children: ReactNode;
}

/**
 * Rows are 16 high and begin 23 apart, which leaves gaps of 7. The last one ends at 76, so 14
 * remain below it, as above the first. Marks go from the top down: with `marked` 2, the rows of
 * index 0 and 1 get one.
 */
const Answers = ({ marked, color }: { marked: number; color: string }) =>
  [14, 37, 60].map((top, index) => (
    <g key={top} transform={`translate(14 ${top})`}>
      <rect width="108" height="16" rx="8" fill="white" />
      {index < marked && (
        <>
          <circle cx="100" cy="8" r="8" fill={color} />
          <path d="m96.5 8 2.5 2.5 4.5-5" fill="none" stroke="white" strokeWidth="1.5" strokeLinecap="round" />
        </>
      )}
    </g>
  ));
