/*
 * Checks, with a fake context that numbers its textures, that uploadTexture returns the earlier
 * entry when texImage2D throws, and deletes only a texture made for the failed attempt.
 */
import { expect, test, vi } from 'vitest';
import { uploadTexture } from './textures.ts';

test('a picture that the graphics card refuses leaves the one before it', () => {
  let textures = 0;
  const texImage2D = vi.fn();
  const gl = {
    createTexture: () => ({ number: (textures += 1) }),
    bindTexture() {},
    texParameteri() {},
    deleteTexture: vi.fn(),
    texImage2D,
  };
  const upload = (width: number, entry?: ReturnType<typeof uploadTexture>) =>
    uploadTexture(gl as unknown as WebGL2RenderingContext, { width, height: 1 } as ImageBitmap, entry);
  const first = upload(1);
  expect(first).toMatchObject({ width: 1 });

  texImage2D.mockImplementation(() => {
    throw new DOMException('closed', 'InvalidStateError');
  });
  // The size is the same, so the first texture is reused and no second one is made: the next
  // attempt gets number 2.
  expect(upload(1, first)).toBe(first);
  expect(gl.deleteTexture).not.toHaveBeenCalled();
  // One of another size had a texture of its own already.
  expect(upload(2, first)).toBe(first);
  expect(gl.deleteTexture.mock.calls).toEqual([[{ number: 2 }]]);
});
