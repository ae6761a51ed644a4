/*
 * Shows the parts used for lists of people and for calls: a search over a long virtual list, a
 * collapsible group of cards, a star rating, a reaction anchor, a transition and the full-page
 * loader. The components are controlled: People holds their values and passes setters or small
 * handlers back. Typing in the search changes the query, the next render filters the names again,
 * and both the counter and the list are drawn from that one result.
 */
import Hand from 'lucide-react/icons/hand';
import Settings from 'lucide-react/icons/settings';
import { useState } from 'react';
import { CollapsableGroup } from '#ui-kit/components/CollapsableGroup.tsx';
import { EmitReactionWrapper } from '#ui-kit/components/EmitReactionWrapper.tsx';
import { FullPageLoader } from '#ui-kit/components/FullPageLoader.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { SearchInput } from '#ui-kit/components/SearchInput.tsx';
import { StarRate } from '#ui-kit/components/StarRate.tsx';
import { Toggle } from '#ui-kit/components/Toggle.tsx';
import { UserCard } from '#ui-kit/components/UserCard.tsx';
import { VirtualList } from '#ui-kit/components/VirtualList.tsx';
import { WithCSSTransition } from '#ui-kit/components/WithCSSTransition.tsx';
import { Specimen } from '../Specimen.tsx';

/**
 * A thousand names, enough to make a virtual list worthwhile: at 48 a row they would take 48000 in
 * height, while the list is 200 high and has room for little more than four. The number makes each
 * name unique, which the row keys rely on.
 */
const people = Array.from({ length: 1000 }, (_, index) => `Person ${index + 1}`);

/**
 * The five states are independent of each other, but a change in one of them renders the whole
 * section again, the filtered list included.
 */
const People = () => {
  // Set by onSearch and emptied by onClose, so closing the search brings the full list back.
  const [query, setQuery] = useState('');
  // Starts at 3 so that the rating is seen partly filled. The setter is passed as onChange
  // directly, so the component must call it with the new number.
  const [stars, setStars] = useState(3);
  // The group does not fold itself: it asks through toggleCollapseGroup, and the new value comes
  // back as a prop. The itemsCount is written by hand and has to be kept equal to the number of
  // cards inside.
  const [isCollapsed, setCollapsed] = useState(false);
  // Passed on as inValue while WithCSSTransition itself stays mounted. Removing it from the tree
  // instead would leave nothing to play the way out.
  const [isShown, setShown] = useState(true);
  // Unlike the transition above, the loader has no visibility prop here: it is mounted when this
  // is true and removed when it is false.
  const [isPageLoading, setPageLoading] = useState(false);

  // An empty query is contained in every name, so it finds all 1000. Upper and lower case matter:
  // "Person 100" finds two, Person 100 and Person 1000, while "person" finds none.
  const found = people.filter((name) => name.includes(query));
  return (
    <>
      <Specimen of="SearchInput, and a VirtualList of what it finds">
        <div style={{ width: 320 }}>
          <SearchInput id="kit-search" onSearch={setQuery} onClose={() => setQuery('')}>
            {found.length} people
          </SearchInput>
          <VirtualList
            height={200}
            rows={found.map((name) => ({ key: name, height: 48, content: <UserCard name={name} /> }))}
          />
        </div>
      </Specimen>
      <Specimen of="CollapsableGroup, UserCard">
        <div style={{ width: 320 }}>
          <CollapsableGroup
            id="kit-group"
            groupName="Moderators"
            itemsCount={2}
            isCollapsed={isCollapsed}
            toggleCollapseGroup={() => setCollapsed(!isCollapsed)}
          >
            <UserCard
              name="Anna Ivanova"
              description="Owner"
              controls={<IconButton size="small" icon={<Icon of={Settings} />} aria-label="Settings" />}
            />
            <UserCard name="Somebody whose name is longer than any card" shouldWrapName description="Moderator" />
          </CollapsableGroup>
        </div>
      </Specimen>
      <Specimen of="StarRate">
        <StarRate id="kit-rate" value={stars} onChange={setStars} />
      </Specimen>
      <Specimen of="EmitReactionWrapper: reactions fly up from here in a call">
        <IconButton
          icon={
            <EmitReactionWrapper reactionAnchorName="kit">
              <Icon of={Hand} />
            </EmitReactionWrapper>
          }
          aria-label="Raise hand"
        />
      </Specimen>
      <Specimen of="WithCSSTransition, FullPageLoader">
        <Toggle label="Shown" checked={isShown} onChange={() => setShown(!isShown)} />
        <WithCSSTransition inValue={isShown}>It comes from the right on phones</WithCSSTransition>
        <Toggle label="The page loads" checked={isPageLoading} onChange={() => setPageLoading(!isPageLoading)} />
        {isPageLoading && <FullPageLoader />}
      </Specimen>
    </>
  );
};

export default People;
