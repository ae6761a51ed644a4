import { observer } from 'mobx-react-lite';
import { type ComponentType, useLayoutEffect, useMemo } from 'react';
import { ChannelsPage } from '../channels/ChannelsPage.tsx';
import { useChatRoot } from '../models/Root.ts';
import { ChatRoute } from '../models/UI.ts';
import { CreatePollScreen } from '../polls/screens/CreatePollScreen.tsx';
import { PollAnswersScreen, PollResultsScreen } from '../polls/screens/PollResultsScreen.tsx';
import { PollsScreen } from '../polls/screens/PollsScreen.tsx';
import { ChatUserList } from '../users/ChatUserList.tsx';
import { Profile } from '../users/Profile.tsx';
import { ChannelPage } from './Channel/ChannelPage.tsx';
import { matchRoute } from './matchRoute.ts';

/** Every screen with the pattern of its routes. No two patterns match the same route. */
const screens: [pattern: string, Screen: ComponentType][] = [
  ['profile', Profile],
  ['users/:id', ChatUserList],
  ['users', ChatUserList],
  ['channels', () => <ChannelsPage channelTabType={ChatRoute.Channels} />],
  ['direct', () => <ChannelsPage channelTabType={ChatRoute.Direct} />],
  ['channels/:id', ChannelPage],
  ['polls/:id', PollsScreen],
  ['create_poll/:id/:pollId', CreatePollScreen],
  ['poll_result_detail/:id/:pollId', PollResultsScreen],
  ['poll_result_open_ended_detail/:id/:pollId', PollAnswersScreen],
];

/** The screen of the current route; a route that none has shows nothing. */
export const ChatRoutes = observer(() => {
  const { ui } = useChatRoot();
  const { route } = ui;
  const match = useMemo(() => findScreen(route), [route]);
  useLayoutEffect(() => {
    if (match) ui.setParams(match.params);
  }, [ui, match]);

  // A screen never sees the parameters of the one before it.
  if (!match || ui.params !== match.params) return null;
  return <match.Screen key={route} />;
});

function findScreen(route: string) {
  for (const [pattern, Screen] of screens) {
    const params = matchRoute(pattern, route);
    if (params) return { Screen, params };
  }
  return undefined;
}
