import { getSourceSize, type PipPicture, type Size } from '../pipFrame.ts';

export interface TextureEntry extends Size {
  texture: WebGLTexture;
  /** Of the video picture that it holds; none for still pictures. */
  time?: number;
}

/**
 * Brings a picture to the graphics memory, unless it is there already. While it isn't ready, or can't be brought there,
 * the last one stays. One of another size gets an entry of its own, and the old one is the caller's to delete.
 */
export function uploadTexture(
  gl: WebGL2RenderingContext,
  source: PipPicture,
  entry?: TextureEntry,
): TextureEntry | undefined {
  const { width, height } = getSourceSize(source);
  const isReady = !('readyState' in source) || source.readyState >= source.HAVE_CURRENT_DATA;
  if (!isReady || !width || !height) return entry;
  const time = getTime(source);
  const hasSameSize = entry?.width === width && entry.height === height;
  if (hasSameSize && time !== undefined && entry.time === time) return entry;

  const current: TextureEntry = hasSameSize ? entry : { texture: createTexture(gl), width, height };
  gl.bindTexture(gl.TEXTURE_2D, current.texture);
  try {
    gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, gl.RGBA, gl.UNSIGNED_BYTE, source);
  } catch {
    if (current !== entry) gl.deleteTexture(current.texture);
    return entry;
  }
  current.time = time;
  return current;
}

function getTime(source: PipPicture): number | undefined {
  if ('currentTime' in source) return source.currentTime || undefined;
  return 'timestamp' in source ? source.timestamp || undefined : undefined;
}

function createTexture(gl: WebGL2RenderingContext) {
  const texture = gl.createTexture();
  if (!texture) throw new Error('Unable to create WebGL texture');
  gl.bindTexture(gl.TEXTURE_2D, texture);
  gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MIN_FILTER, gl.LINEAR);
  gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MAG_FILTER, gl.LINEAR);
  gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_S, gl.CLAMP_TO_EDGE);
  gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_T, gl.CLAMP_TO_EDGE);
  return texture;
}
