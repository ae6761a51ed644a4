// @vitest-environment happy-dom
// @vitest-environment-options { "url": "https://meet.example/room/demo" }
import { expect, test } from 'vitest';
import { getPersonPicture } from './personPicture.ts';

test.each([
  ['/static/images/avatar.svg', 'https://meet.example/static/images/avatar.svg'],
  ['https://api.vortaxel.example/v1/files/1', 'https://api.vortaxel.example/v1/files/1'],
  ['https://vortaxel.example/a.png', 'https://vortaxel.example/a.png'],
  ['https://notvortaxel.example/a.png', undefined],
  ['https://vortaxel.example.evil.example/a.png', undefined],
  ['https://vortaxel.example@evil.example/a.png', undefined],
  ['//evil.example/a.png', undefined],
  ['/\\evil.example/a.png', undefined],
  ['data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg"/>', undefined],
  ['blob:https://meet.example/1', undefined],
  ['', undefined],
  [null, undefined],
])('%s', (address, drawn) => expect(getPersonPicture(address)).toBe(drawn));
