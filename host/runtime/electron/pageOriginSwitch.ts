/** Through it the bridge script learns on which origin it may show its objects. */
export const pageOriginSwitch = '--page-origin=';
