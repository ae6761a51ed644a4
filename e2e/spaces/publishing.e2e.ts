import { check, expect } from '../support/check.ts';
import { becomeOwner } from '../support/person.ts';

check('a recording that is published by a double click stays published', async ({ open, service }) => {
  const { id: roomId, spaceId } = service.hosted.roomByAlias('demo')!;
  const [id, createdAt] = ['lecture', new Date().toISOString()];
  const fields = { state: 'finished', publicationStatus: 'unpublished', privateUrl: '' } as const;
  service.hosted.records.set(id, { id, roomId, spaceId, createdAt, name: 'Lecture', ...fields });
  const olga = await open('/v1/health');
  await becomeOwner(olga, service);
  await olga.goto('/room/demo/records');
  await olga.getByTestId('record-item').click();
  // By the second click the button offers the opposite.
  await olga.getByTestId('publish-record').dblclick({ delay: 100 });
  await olga.getByTestId('record-item').getByText('Public').waitFor();
  expect(await service.requests(`PUT /v1/spaces/${spaceId}/rooms/${roomId}/records`)).toHaveLength(1);
});
