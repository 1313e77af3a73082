import { rmSync } from 'node:fs';
import { readSettings } from '../service/server/settings.ts';

// Each run of the browser flows begins with empty data.
rmSync(readSettings().dataFolder, { recursive: true, force: true });
await import('../service/main.ts');
