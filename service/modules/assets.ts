/*
 * Keeps uploaded files and the asset records that describe them. A client first has an address
 * signed, then puts the bytes there, and then creates an asset whose `filePath` points to the
 * upload. Bytes live in `hosted.files`, which other modules can reach too, while the records stay
 * in a map of this module. Reading a file takes only its id, whereas the asset routes check the
 * caller's place in the space.
 */
import { randomUUID } from 'node:crypto';
import { Access } from '../state/access.ts';
import { signJwt, verifyJwt } from '../state/jwt.ts';
import { Refusal, sessionOf, type CreateModule, type Route, type ServiceRequest } from '../http/module.ts';
import { pageOf, pick, routeTable } from '../http/table.ts';

interface Asset {
  id: string;
  spaceId: string;
  name: string;
  createdAt: string;
  /**
   * Holds the other fields picked from the creating request, such as `url` or `kind`.
   */
  [field: string]: unknown;
}

/** Files: signed addresses take them, public ones give them back. */
export const assets: CreateModule = (hosted) => {
  const access = new Access(hosted);
  // One map serves the assets of all spaces, so each lookup has to compare `spaceId`.
  const stored = new Map<string, Asset>();

  // An asset of another space is answered with the same 404 as an unknown id, so the caller can't
  // tell the two apart.
  const assetOf = (request: ServiceRequest) => {
    const space = access.memberOf(request);
    const asset = stored.get(request.params.assetId!);
    if (asset?.spaceId !== space.id) throw new Refusal(404, { code: 'not_found' });
    return asset;
  };

  // The signature stands in for a session. Its `sub` must equal the id in the path, so an address
  // signed for one file can't be used to write another.
  const upload: Route['handle'] = ({ params, query, headers, body }) => {
    const claims = verifyJwt(query.get('signature'), 'upload');
    if (claims?.sub !== params.id) throw new Refusal(403, { code: 'forbidden' });
    const bytes = body instanceof Uint8Array ? body : Buffer.alloc(0);
    hosted.files.set(claims!.sub, { bytes, type: headers['content-type'] ?? 'application/octet-stream' });
    return { status: 200, body: {} };
  };

  return {
    routes: [
      { method: 'PUT', path: '/v1/files/:id', handle: upload },
      {
        method: 'GET',
        path: '/v1/files/:id',
        handle({ params }) {
          const file = hosted.files.get(params.id!);
          if (!file) throw new Refusal(404, { code: 'not_found' });
          // A page that somebody uploaded must not run as one of ours.
          const isMedia = /^(image\/(?!svg)|video\/|audio\/)/.test(file.type);
          // A file with a record is given a name: a record called `Call` with type `video/mp4`
          // becomes `Call.mp4`. Other files go out without that header.
          const record = hosted.records.get(params.id!);
          const headers = {
            'content-type': isMedia ? file.type : 'application/octet-stream',
            'x-content-type-options': 'nosniff',
            ...(record && nameFile(`${record.name}.${file.type.replace('video/', '')}`)),
          };
          return { body: file.bytes, headers };
        },
      },
      ...routeTable({
        'POST assets/sign'(request) {
          sessionOf(request);
          return sign(request);
        },
        'POST spaces/:spaceId/assets/sign'(request) {
          access.spaceAdmin(request);
          return sign(request);
        },
        'GET spaces/:spaceId/assets'(request) {
          const space = access.memberOf(request);
          return pageOf(
            [...stored.values()].filter(({ spaceId }) => spaceId === space.id),
            request.query,
          );
        },
        'POST spaces/:spaceId/assets'(request) {
          const { id: spaceId } = access.spaceAdmin(request);
          const fields = pick(request.body, ['name', 'fileName', 'filePath', 'url', 'type', 'kind']) as {
            name: string;
          };
          // The picked fields come first, so that the values set here win.
          const asset = { ...fields, id: randomUUID(), spaceId, createdAt: new Date().toISOString() };
          stored.set(asset.id, asset);
          // `sign` hands out paths like `files/abc`, and the bytes are stored under `abc`. If no
          // file is found, the asset is created all the same.
          const file = hosted.files.get(String(request.body.filePath).replace('files/', ''));
          // Shows find their video by the asset.
          if (file) hosted.files.set(asset.id, file);
          return asset;
        },
        'GET spaces/:spaceId/assets/:assetId': assetOf,
        'PUT spaces/:spaceId/assets/:assetId'(request) {
          access.spaceAdmin(request);
          // Changes the stored object in place and answers with it. Only the name can be changed.
          return Object.assign(assetOf(request), pick(request.body, ['name']));
        },
        'DELETE spaces/:spaceId/assets/:assetId'(request) {
          access.spaceAdmin(request);
          // The lookup comes first, so an id from another space ends in a 404 and deletes nothing.
          stored.delete(assetOf(request).id);
        },
      }),
    ],
  };
};

/** Browsers save the file under this name, and still play it on the page. */
function nameFile(name: string) {
  // What a header can't hold, and halves of characters, which have no code.
  const encoded = encodeURIComponent(Buffer.from(name).toString()).replace(
    /['()*]/g,
    (sign) => `%${sign.charCodeAt(0).toString(16)}`,
  );
  // `encodeURIComponent` leaves the signs `'()*` as they are, though the quote separates the parts
  // of this value. `Anna's` therefore goes out as `Anna%27s`.
  return { 'content-disposition': `inline; filename*=UTF-8''${encoded}` };
}

/**
 * Stores nothing: until the upload arrives, `publicUrl` answers 404. The token is valid for an
 * hour and carries the new id as its `sub`, which is what the upload compares with the path.
 */
function sign({ origin, body }: ServiceRequest) {
  const id = randomUUID();
  const filename = String(body.objectName);
  const token = signJwt({ type: 'upload', sub: id, filename }, 60 * 60);
  const publicUrl = `${origin}/v1/files/${id}`;
  return { signedUrl: `${publicUrl}?signature=${token}`, publicUrl, filename, filePath: `files/${id}` };
}
