// @ts-check

/**
 * Runs in a page. Paints a room by looking at it some hundred times, each time from another point of the lens and by other
 * lights with hard shadows: the mean has soft shadows and a soft distance. Where the room is open, and where there is
 * none, stands a view, which a shader draws.
 * @param {{ width: number, height: number, lightsAtOnce: number, isBlurred: boolean }} form
 */
export function createPainter({ width, height, lightsAtOnce, isBlurred }) {
  const canvas = document.createElement('canvas');
  Object.assign(canvas, { width, height });
  const gl = /** @type {WebGL2RenderingContext} */ (canvas.getContext('webgl2', { preserveDrawingBuffer: true }));
  for (const name of ['EXT_color_buffer_float', 'EXT_float_blend', 'OES_texture_float_linear']) {
    if (!gl.getExtension(name)) throw new Error(`No ${name}`);
  }

  const createTexture = (/** @type {number} */ kind, /** @type {number} */ format, /** @type {number[]} */ ...size) => {
    const texture = gl.createTexture();
    gl.bindTexture(kind, texture);
    const [columns = 1, rows = 1, layers] = size;
    if (layers) gl.texStorage3D(kind, 1, format, columns, rows, layers);
    else gl.texStorage2D(kind, 1, format, columns, rows);
    for (const side of [gl.TEXTURE_WRAP_S, gl.TEXTURE_WRAP_T]) gl.texParameteri(kind, side, gl.CLAMP_TO_EDGE);
    for (const filter of [gl.TEXTURE_MIN_FILTER, gl.TEXTURE_MAG_FILTER]) gl.texParameteri(kind, filter, gl.LINEAR);
    return texture;
  };
  /** Where one or more pictures are drawn at once. */
  const createTarget = (scale = 1, count = 1) => {
    const [columns, rows] = [width * scale, height * scale];
    const frame = gl.createFramebuffer();
    gl.bindFramebuffer(gl.FRAMEBUFFER, frame);
    const textures = Array.from({ length: count }, (_, index) => {
      const texture = createTexture(gl.TEXTURE_2D, gl.RGBA32F, columns, rows);
      gl.framebufferTexture2D(gl.FRAMEBUFFER, gl.COLOR_ATTACHMENT0 + index, gl.TEXTURE_2D, texture, 0);
      return texture;
    });
    gl.drawBuffers(textures.map((_, index) => gl.COLOR_ATTACHMENT0 + index));
    const depth = gl.createRenderbuffer();
    gl.bindRenderbuffer(gl.RENDERBUFFER, depth);
    gl.renderbufferStorage(gl.RENDERBUFFER, gl.DEPTH_COMPONENT24, columns, rows);
    gl.framebufferRenderbuffer(gl.FRAMEBUFFER, gl.DEPTH_ATTACHMENT, gl.RENDERBUFFER, depth);
    return { frame, textures, columns, rows };
  };
  // The sun's light has its own picture, since leaves may move before it.
  const room = createTarget(1, 2);
  const landscapes = {
    // Exact rims against the sky.
    land: createTarget(2),
    // Nobody sees details that are out of focus.
    view: createTarget(isBlurred ? 0.5 : 1),
  };
  const shadowSize = 1280;
  const shadowFrame = gl.createFramebuffer();
  const shadows = createTexture(gl.TEXTURE_2D_ARRAY, gl.DEPTH_COMPONENT24, shadowSize, shadowSize, lightsAtOnce);
  gl.texParameteri(gl.TEXTURE_2D_ARRAY, gl.TEXTURE_COMPARE_MODE, gl.COMPARE_REF_TO_TEXTURE);

  /** @type {Record<string, { program: WebGLProgram, uniforms: (WebGLActiveInfo & { place: WebGLUniformLocation | null })[] }>} */
  const programs = {};
  let triangleCorners = 0;

  /** @type {Record<number, 'uniform1fv' | 'uniform2fv' | 'uniform3fv' | 'uniform4fv'>} */
  const setters = {
    [gl.FLOAT]: 'uniform1fv',
    [gl.FLOAT_VEC2]: 'uniform2fv',
    [gl.FLOAT_VEC3]: 'uniform3fv',
    [gl.FLOAT_VEC4]: 'uniform4fv',
  };

  /** @param {string} name @param {Record<string, number | number[] | WebGLTexture>} values */
  function draw(name, values) {
    const { program, uniforms } = programs[name] ?? {};
    gl.useProgram(program ?? null);
    let unit = 0;
    for (const { name: key, type, place } of uniforms ?? []) {
      const value = values[key.replace('[0]', '')];
      if (value instanceof WebGLTexture) {
        gl.activeTexture(gl.TEXTURE0 + unit);
        gl.bindTexture(type === gl.SAMPLER_2D ? gl.TEXTURE_2D : gl.TEXTURE_2D_ARRAY, value);
        gl.uniform1i(place, unit++);
      } else if (type === gl.FLOAT_MAT4) gl.uniformMatrix4fv(place, false, /** @type {number[]} */ (value));
      else gl[setters[type] ?? 'uniform3fv'](place, [value ?? 0].flat());
    }
    if (['depth', 'shade', 'light'].includes(name)) gl.drawElements(gl.TRIANGLES, triangleCorners, gl.UNSIGNED_INT, 0);
    else gl.drawArrays(gl.TRIANGLES, 0, 3);
  }

  const read = (/** @type {string} */ base64) => Uint8Array.from(atob(base64), (letter) => letter.charCodeAt(0));

  return {
    /** @param {Record<string, [vertex: string, fragment: string]>} shaders @param {string} corners 13 numbers each @param {string} triangles */
    load(shaders, corners, triangles) {
      for (const [name, sources] of Object.entries(shaders)) {
        const program = gl.createProgram();
        for (const [index, source] of sources.entries()) {
          const shader = /** @type {WebGLShader} */ (gl.createShader(index ? gl.FRAGMENT_SHADER : gl.VERTEX_SHADER));
          const start = '#version 300 es\nprecision highp float; precision highp sampler2DArrayShadow;\n';
          gl.shaderSource(shader, `${start}${source}`);
          gl.compileShader(shader);
          if (!gl.getShaderParameter(shader, gl.COMPILE_STATUS))
            throw new Error(`${name}: ${gl.getShaderInfoLog(shader)}`);
          gl.attachShader(program, shader);
        }
        gl.linkProgram(program);
        if (!gl.getProgramParameter(program, gl.LINK_STATUS)) throw new Error(`${gl.getProgramInfoLog(program)}`);
        const uniforms = Array.from({ length: gl.getProgramParameter(program, gl.ACTIVE_UNIFORMS) }, (_, index) => {
          const { name: key, type, size } = /** @type {WebGLActiveInfo} */ (gl.getActiveUniform(program, index));
          return { name: key, type, size, place: gl.getUniformLocation(program, key) };
        });
        programs[name] = { program, uniforms };
      }
      const indexes = read(triangles);
      triangleCorners = indexes.length / 4;
      if (!triangleCorners) return;
      gl.bindBuffer(gl.ARRAY_BUFFER, gl.createBuffer());
      gl.bufferData(gl.ARRAY_BUFFER, read(corners), gl.STATIC_DRAW);
      gl.bindBuffer(gl.ELEMENT_ARRAY_BUFFER, gl.createBuffer());
      gl.bufferData(gl.ELEMENT_ARRAY_BUFFER, indexes, gl.STATIC_DRAW);
      for (const [place, [size, offset]] of /** @type {const} */ ([
        [3, 0],
        [3, 12],
        [4, 24],
        [3, 40],
      ]).entries()) {
        gl.enableVertexAttribArray(place);
        gl.vertexAttribPointer(place, size, gl.FLOAT, false, 52, offset);
      }
    },

    /**
     * Adds looks to the picture of the room.
     * @param {{ lens: number[], lights: Record<string, number[]>, matrices: number[][] }[]} looks
     * @param {Record<string, number | number[]>} common
     * @param {boolean} isFirst
     */
    paintRoom(looks, common, isFirst) {
      gl.bindFramebuffer(gl.FRAMEBUFFER, room.frame);
      gl.clearColor(0, 0, 0, 0);
      if (isFirst) gl.clear(gl.COLOR_BUFFER_BIT);
      gl.enable(gl.DEPTH_TEST);
      for (const { lens, lights, matrices } of looks) {
        gl.bindFramebuffer(gl.FRAMEBUFFER, shadowFrame);
        gl.viewport(0, 0, shadowSize, shadowSize);
        gl.depthFunc(gl.LESS);
        for (const [index, camera] of matrices.entries()) {
          gl.framebufferTextureLayer(gl.FRAMEBUFFER, gl.DEPTH_ATTACHMENT, shadows, 0, index);
          gl.clear(gl.DEPTH_BUFFER_BIT);
          draw('shade', {
            ...common,
            camera,
            lens: [0, 0, 0, 0],
            source: lights.place?.slice(index * 4, index * 4 + 4) ?? [],
          });
        }
        gl.bindFramebuffer(gl.FRAMEBUFFER, room.frame);
        gl.viewport(0, 0, width, height);
        gl.clear(gl.DEPTH_BUFFER_BIT);
        gl.colorMask(false, false, false, false);
        draw('depth', { ...common, lens });
        gl.colorMask(true, true, true, true);
        gl.depthFunc(gl.EQUAL);
        gl.enable(gl.BLEND);
        gl.blendFunc(gl.ONE, gl.ONE);
        draw('light', { ...common, ...lights, matrix: matrices.flat(), lens, shadows });
        gl.disable(gl.BLEND);
      }
      gl.disable(gl.DEPTH_TEST);
      gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.FLOAT, new Float32Array(4));
    },

    /**
     * Draws what is behind the room.
     * @param {'land' | 'view'} layer
     * @param {Record<string, number | number[]>} common
     * @param {number} samples
     */
    paintLandscape(layer, common, samples) {
      const { frame, columns, rows } = landscapes[layer];
      gl.bindFramebuffer(gl.FRAMEBUFFER, frame);
      gl.viewport(0, 0, columns, rows);
      gl.clear(gl.COLOR_BUFFER_BIT);
      gl.enable(gl.BLEND);
      gl.blendFunc(gl.ONE, gl.ONE);
      gl.enable(gl.SCISSOR_TEST);
      for (let sample = 0; sample < samples; sample += 1) {
        const shift = [(sample + 0.5) / samples, (sample * 0.618034 + 0.5) % 1];
        // In pieces, so that no single call takes long.
        for (let top = 0; top < rows; top += 60) {
          gl.scissor(0, top, columns, 60);
          draw(layer, {
            ...common,
            size: [columns, rows],
            shift,
            part: 1 / samples,
            stored: landscapes.land.textures[0] ?? 0,
          });
          gl.flush();
        }
      }
      gl.disable(gl.SCISSOR_TEST);
      gl.disable(gl.BLEND);
    },

    /** @param {Record<string, number | number[]>} common */
    develop(common) {
      gl.bindFramebuffer(gl.FRAMEBUFFER, null);
      gl.viewport(0, 0, width, height);
      const [still = 0, sunlit = 0, view = 0] = [...room.textures, ...landscapes.view.textures];
      draw('develop', { ...common, size: [width, height], still, sunlit, view });
      return canvas.toDataURL('image/jpeg', 0.97).split(',')[1] ?? '';
    },
  };
}
