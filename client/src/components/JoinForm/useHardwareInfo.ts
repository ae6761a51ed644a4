/*
 * Collects memory, processor, graphics and connection details from the browser and sends them to
 * the log after the first render. The collector gives null without WebGL 2, and then nothing is
 * logged; a thrown error comes back as an object, so it is logged in place of the details.
 */
import { useEffect } from 'react';
import { getErrorText } from '#modules/Api/apiErrors.ts';
import { logger } from '#modules/Telemetry/logger.ts';

/** Logs once on what the page runs. */
export function useHardwareInfo() {
  useEffect(() => {
    const hardwareInfo = collectHardwareInfo();
    if (hardwareInfo) logger.info('hardwareInfo', { hardwareInfo });
  }, []);
}

/** Nothing without graphics. */
function collectHardwareInfo() {
  try {
    const gl = document.createElement('canvas').getContext('webgl2');
    if (!gl) return null;
    const { deviceMemory, hardwareConcurrency, connection } = navigator as Navigator & MoreOfNavigator;
    return {
      deviceMemory,
      hardwareConcurrency,
      renderer: gl.getParameter(gl.RENDERER) as string,
      vendor: gl.getParameter(gl.VENDOR) as string,
      ...readUnmaskedNames(gl),
      connectionType: connection?.type,
      connectionEffectiveType: connection?.effectiveType,
    };
  } catch (error) {
    return { error: getErrorText(error) };
  }
}

function readUnmaskedNames(gl: WebGL2RenderingContext) {
  try {
    // A browser may withhold this extension; then the spread adds no keys and the plain renderer
    // and vendor remain.
    const names = gl.getExtension('WEBGL_debug_renderer_info');
    if (!names) return {};
    return {
      renderer_unmasked: gl.getParameter(names.UNMASKED_RENDERER_WEBGL) as string,
      vendor_unmasked: gl.getParameter(names.UNMASKED_VENDOR_WEBGL) as string,
    };
  } catch {
    // Caught here, a failure costs two fields; in the outer catch it would cost the whole record.
    return {};
  }
}

/** Not in every browser. */
interface MoreOfNavigator {
  deviceMemory?: number;
  connection?: { type?: string; effectiveType?: string };
}
