/** Writes a whole file to an address in the storage that the service has given out. */
export const sendFile = (address: string, file: File, type = file.type): Promise<Response> =>
  fetch(address, {
    method: 'PUT',
    headers: { 'x-ms-blob-type': 'BlockBlob', 'Content-Type': type },
    body: file,
  });
