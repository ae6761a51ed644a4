/*
 * Runs `AccessLinks` against a mocked service whose answers the test releases by hand, so that it
 * decides in which order overlapping searches end.
 */
import { expect, test, vi } from 'vitest';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { AccessLinks } from './AccessLinks.ts';

test('the list is that of the last search in the room whose dialog is open', async () => {
  // One resolver for each request, in the order of the calls: 0 is 'an', 1 is 'anna', 2 is the
  // search made just before the dialog closes.
  const answers: ((names: string[]) => void)[] = [];
  vi.spyOn(pelQuintApiClient.accessLink, 'getAccessLinks').mockImplementation(
    () =>
      new Promise((resolve) => answers.push((names) => resolve({ data: names.map((name) => ({ name })) } as never))),
  );
  const links = new AccessLinks();
  const open = (id: string) => links.openDialog({ id, spaceId: 'S' } as never);
  const listed = () => links.all?.map(({ name }) => name);

  open('A');
  const searches = [links.fetchAccessLinks('an'), links.fetchAccessLinks('anna')];
  answers[1]!(['Anna']);
  answers[0]!(['Anna', 'Ivan']);
  await Promise.all(searches);
  expect(listed()).toEqual(['Anna']);

  links.setNameFilter('an');
  const late = links.fetchAccessLinks();
  links.closeDialog();
  open('B');
  answers[2]!(['Anna', 'Ivan']);
  await late;
  expect([listed(), links.nameFilter]).toEqual([undefined, null]);
});
