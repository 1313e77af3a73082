import { openAsBlob } from 'node:fs';
import path from 'node:path';
import { PublisherBase } from '@electron-forge/publisher-base';
import type { ForgeMakeResult } from '@electron-forge/shared-types';
import { AwsClient } from 'aws4fetch';

type Options = { folderUrl: (platform: string, arch: string) => string };

/** Order of the upload: the lists that name a release come last, so that no client is sent to a missing file. */
const listsLast = (one: string, other: string) =>
  Number(path.basename(one).startsWith('RELEASES')) - Number(path.basename(other).startsWith('RELEASES'));

/**
 * Publishes releases to S3 storage, readable by everyone. Forge's own publisher brings the whole AWS kit along,
 * which everyone who installs this project would have to download.
 */
export class StoragePublisher extends PublisherBase<Options> {
  name = 'storage';

  override async publish({ makeResults }: { makeResults: ForgeMakeResult[] }) {
    const { AWS_ACCESS_KEY_ID = '', AWS_SECRET_ACCESS_KEY = '', AWS_SESSION_TOKEN, AWS_REGION } = process.env;
    const storage = new AwsClient({
      accessKeyId: AWS_ACCESS_KEY_ID,
      secretAccessKey: AWS_SECRET_ACCESS_KEY,
      sessionToken: AWS_SESSION_TOKEN,
      region: AWS_REGION,
      service: 's3',
    });
    for (const { artifacts, platform, arch } of makeResults) {
      for (const file of artifacts.toSorted(listsLast)) {
        const address = `${this.config.folderUrl(platform, arch)}/${encodeURIComponent(path.basename(file))}`;
        const response = await storage.fetch(address, {
          method: 'PUT',
          headers: { 'x-amz-acl': 'public-read' },
          body: await openAsBlob(file),
        });
        if (!response.ok)
          throw new Error(`${address} was refused: ${response.status} ${await response.text()}`);
      }
    }
  }
}
