import { setTimeout as wait } from 'node:timers/promises';
import {
  type BlobGetPropertiesResponse,
  BlobSASPermissions,
  BlobServiceClient,
  type ContainerClient,
  generateBlobSASQueryParameters,
  RestError,
  StorageSharedKeyCredential,
} from '@azure/storage-blob';
import { toOneLine } from '../../src/ui/text.ts';
import type { Settings } from './settings.ts';

export const ACCOUNT = 'noterra';
const CONTAINER = 'files';

/**
 * Time for which an address works. It is short, since a meeting may be made private or be deleted. Pages ask for another
 * one; what was begun with an address is ended also later.
 */
export const ADDRESS_MS = 10 * 60_000;

/** Most bytes that storage appends at once. */
export const LONGEST_BLOCK = 100 * 1024 * 1024;

type FileAccess = 'read' | 'write';

/** Whether a failure comes from storage, and says nothing about what a file holds. */
export const isOfStorage = (error: unknown): boolean =>
  error instanceof RestError || (error instanceof Error && error.name === 'AbortError');

/** Whether storage has given no answer, or broke off within one, as when it dies and is started again. */
export const isStorageAway = (error: unknown): boolean =>
  isOfStorage(error) && !(error instanceof RestError && error.statusCode !== undefined);

const AWAY_PAUSE_MS = 2000;

/**
 * Does work that needs storage. While that gives no answer, the work is begun anew again and again, but no later than
 * `longestMs` after the first time.
 */
export async function onceStorageAnswers<Result>(
  work: () => Promise<Result>,
  longestMs = Number.POSITIVE_INFINITY,
): Promise<Result> {
  const latest = Date.now() + longestMs;
  for (;;) {
    try {
      return await work();
    } catch (error) {
      if (!isStorageAway(error) || Date.now() > latest) throw error;
    }
    await wait(AWAY_PAUSE_MS, undefined, { ref: false });
  }
}

/** File endings that differ from the second half of the type. */
const ENDINGS: Record<string, string> = { 'audio/mp4': 'm4a', 'audio/mpeg': 'mp3' };

/** Ending for the name of a file of this type. */
export function fileEnding(contentType: string): string {
  const [type = ''] = contentType.split(';');
  return `.${ENDINGS[type] ?? type.split('/')[1]}`;
}

/** "Content-Disposition" with which a browser saves a file under this name, whatever its letters are. */
export const savedAs = (name: string) =>
  `attachment; filename*=UTF-8''${encodeURIComponent(toOneLine(name))}`;

/** Stored recordings, attachments and pictures. The interface reads and writes them through signed addresses. */
export class Files {
  #credential: StorageSharedKeyCredential;
  #service: BlobServiceClient;
  #container: ContainerClient;

  constructor(settings: Settings, key: string) {
    this.#credential = new StorageSharedKeyCredential(ACCOUNT, key);
    const address = `http://127.0.0.1:${settings.blobPort}/${ACCOUNT}`;
    this.#service = new BlobServiceClient(address, this.#credential, { retryOptions: { maxTries: 2 } });
    this.#container = this.#service.getContainerClient(CONTAINER);
  }

  /** Creates the container and lets the interface's pages in. Fails while the storage isn't up. */
  async prepare(interfaceOrigins: string[]): Promise<void> {
    await this.#container.createIfNotExists();
    await this.#service.setProperties({
      cors: [
        {
          allowedOrigins: interfaceOrigins.join(','),
          allowedMethods: 'GET,HEAD,PUT,OPTIONS',
          allowedHeaders: '*',
          exposedHeaders: '*',
          maxAgeInSeconds: 3600,
        },
      ],
    });
  }

  /**
   * Address that lets its holder read or write one file until it expires. `download` is the file name under which a
   * browser saves it.
   */
  address(
    name: string,
    access: FileAccess,
    options: { lifetimeMs?: number; download?: string } = {},
  ): string {
    const query = generateBlobSASQueryParameters(
      {
        containerName: CONTAINER,
        blobName: name,
        permissions: BlobSASPermissions.parse(access === 'read' ? 'r' : 'racw'),
        startsOn: new Date(Date.now() - 5 * 60_000),
        expiresOn: new Date(Date.now() + (options.lifetimeMs ?? ADDRESS_MS)),
        contentDisposition: options.download && savedAs(options.download),
      },
      this.#credential,
    );
    return `${this.#container.getBlobClient(name).url}?${query}`;
  }

  async read(name: string): Promise<Buffer> {
    // Blocks that arrive together would keep everybody waiting.
    return this.#container.getBlobClient(name).downloadToBuffer(0, undefined, { concurrency: 1 });
  }

  /** Bytes from `start` up to, but without, `end`. */
  async readPart(name: string, start: number, end: number): Promise<Buffer> {
    return this.#container.getBlobClient(name).downloadToBuffer(start, end - start);
  }

  async write(name: string, content: Uint8Array, contentType: string): Promise<void> {
    await this.#container
      .getBlockBlobClient(name)
      .uploadData(content, { blobHTTPHeaders: { blobContentType: contentType } });
  }

  /**
   * Adds a block to the end of a file that pages append to, too, if the file has this size; it is made when it is missing.
   * Says whether it did. The block may also be there when this fails, as after a lost answer.
   */
  async append(name: string, block: Uint8Array, size: number): Promise<boolean> {
    const blob = this.#container.getAppendBlobClient(name);
    await blob.createIfNotExists();
    try {
      await blob.appendBlock(block, block.length, { conditions: { appendPosition: size } });
      return true;
    } catch (error) {
      if (error instanceof RestError && error.statusCode === 412) return false;
      throw error;
    }
  }

  /** Stores a file of this computer, however large it is. */
  async upload(name: string, path: string, contentType: string): Promise<void> {
    await this.#container
      .getBlockBlobClient(name)
      .uploadFile(path, { blobHTTPHeaders: { blobContentType: contentType } });
  }

  async exists(name: string): Promise<boolean> {
    return this.#container.getBlobClient(name).exists();
  }

  /** What storage tells of a file; undefined when there is none. */
  async #look(name: string): Promise<BlobGetPropertiesResponse | undefined> {
    try {
      return await this.#container.getBlobClient(name).getProperties();
    } catch (error) {
      if (error instanceof RestError && error.statusCode === 404) return undefined;
      throw error;
    }
  }

  /** Size in bytes; 0 when there is no such file. */
  async size(name: string): Promise<number> {
    return (await this.#look(name))?.contentLength ?? 0;
  }

  /** Time of a file's last change, in milliseconds; 0 when there is no such file. */
  async changedAt(name: string): Promise<number> {
    return (await this.#look(name))?.lastModified?.getTime() ?? 0;
  }

  /** Mark of what a file holds now; it changes whenever that does. Undefined when there is no such file. */
  async version(name: string): Promise<string | undefined> {
    return (await this.#look(name))?.etag;
  }

  /** Names of all files in a folder, which begin with its name. */
  async namesIn(folder: string): Promise<string[]> {
    const names: string[] = [];
    for await (const { name } of this.#container.listBlobsFlat({ prefix: `${folder}/` })) names.push(name);
    return names;
  }

  async removeFolder(folder: string): Promise<void> {
    for (const name of await this.namesIn(folder)) await this.remove(name);
  }

  /** Removes the folders that have this id as their name, whichever area keeps them. */
  async removeFoldersOf(id: string): Promise<void> {
    for await (const area of this.#container.listBlobsByHierarchy('/')) {
      if (area.kind === 'prefix') await this.removeFolder(area.name + id);
    }
  }

  /** Removes a file. With a `version`, it fails where the file holds something else by now. */
  async remove(name: string, version?: string): Promise<void> {
    await this.#container.getBlobClient(name).deleteIfExists({ conditions: { ifMatch: version } });
  }
}
