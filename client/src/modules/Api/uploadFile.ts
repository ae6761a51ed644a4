import axios from 'axios';

/** Sends a file to the storage that gave the signed address. It was signed for this type of file. */
export async function uploadFile(signedUrl: string, file: File, onProgress?: (percent: number) => void): Promise<void> {
  await axios.put(signedUrl, file, {
    headers: { 'content-type': file.type },
    onUploadProgress: ({ progress = 0 }) => onProgress?.(Math.floor(progress * 100)),
  });
}
