/*
 * Renders specimens of option buttons and tab panels with fixed sample data. The two option lists
 * sit outside the component, so a new render hands over the same arrays. The first set of tabs is
 * wired to local state: a checkbox adds and removes its third tab, and each tab change is written
 * into an output element under it.
 */
import Video from 'lucide-react/icons/video';
import { useState } from 'react';
import { Badge } from '#ui-kit/components/Badge.tsx';
import { ButtonSelect } from '#ui-kit/components/ButtonSelect.tsx';
import { Checkbox } from '#ui-kit/components/Checkbox.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { Tab, Tabs } from '#ui-kit/components/Tabs.tsx';
import { Specimen } from '../Specimen.tsx';

/**
 * One entry for each state in view: chosen at first, carrying a badge, and disabled.
 */
const layouts = [
  { id: 'kit-fit', text: 'Fit', selected: true },
  { id: 'kit-fill', text: 'Fill', badgeText: 3 },
  { id: 'kit-crop', text: 'Crop', disabled: true },
];
/**
 * Two entries are selected at once, so this list belongs with isMultiSelect. The null in badges
 * shows that a place in that list may be empty. Without `as const` the variant would widen to
 * string, as the array has no declared type.
 */
const reactions = [
  { id: 'kit-video', icon: <Icon of={Video} />, tooltip: 'Video', selected: true },
  { id: 'kit-poll', text: 'Polls', badges: [{ id: 'new', badgeText: 2, badgeVariant: 'green' as const }, null] },
  { id: 'kit-chat', text: 'Chat', selected: true },
];

const TabsAndButtons = () => {
  // Starts true because initialTab names the results tab, which is rendered only while this holds.
  const [hasResults, setResults] = useState(true);
  // The last reported change, as index and value: a call with 1 and 'answers' leaves "1 answers".
  // Each call replaces the text before it.
  const [picked, setPicked] = useState('');
  return (
    <>
      <Specimen of="ButtonSelect: one of, several of, apart">
        <ButtonSelect options={layouts} />
        <ButtonSelect options={reactions} isMultiSelect size="small" />
        <ButtonSelect options={reactions} isMultiSelect buttonVariant="menuItem" />
      </Specimen>
      <Specimen of="Tabs">
        <Tabs
          id="kit-tabs"
          style={{ width: '100%' }}
          initialTab="results"
          onTabChange={(index, value) => setPicked(`${index} ${value}`)}
          controls={<Checkbox label="Results" checked={hasResults} onChange={() => setResults(!hasResults)} />}
        >
          <Tab
            id="questions"
            header={
              <>
                Questions <Badge>4</Badge>
              </>
            }
            data-value="questions"
          >
            <p>Questions</p>
          </Tab>
          <Tab id="answers" header="Answers" data-value="answers">
            <p>Answers</p>
          </Tab>
          {hasResults && (
            <Tab id="results" header="Results" data-value="results">
              <p>Results</p>
            </Tab>
          )}
        </Tabs>
        <output id="kit-picked-tab">{picked}</output>
      </Specimen>
      <Specimen of="Tabs with buttons">
        <Tabs id="kit-select-tabs" variant="tabs-select" style={{ width: 360 }}>
          <Tab id="screen" header="Screen">
            <p>Screen</p>
          </Tab>
          <Tab id="window" header="Window">
            <p>Window</p>
          </Tab>
        </Tabs>
      </Specimen>
    </>
  );
};

export default TabsAndButtons;
