import { Feedback } from '../Feedback/Feedback.tsx';

/** Where a call ends for those who have not come through another site. */
export default function EndCallPage() {
  return <Feedback />;
}
