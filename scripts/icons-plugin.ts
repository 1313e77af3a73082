import { readdirSync, readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import path from 'node:path';
import type { IconifyJSON } from '@iconify/types';
import { getIcons } from '@iconify/utils';
import type { Plugin } from 'vite';

const VIRTUAL_ID = 'virtual:icons';
const ICON_NAME = /(["'`])([a-z][a-z0-9]*(?:-[a-z0-9]+)*):([a-z0-9]+(?:-[a-z0-9]+)*)\1/g;
const require = createRequire(import.meta.url);

/** Icon sets are the installed @iconify-json packages; other texts with a colon are no icons. */
function installedSets(root: string) {
  return new Set(readdirSync(path.join(root, 'node_modules/@iconify-json')));
}

function sourceFiles(folder: string): string[] {
  return readdirSync(folder, { withFileTypes: true, recursive: true })
    .filter((entry) => entry.isFile() && /(?<!\.test)\.tsx?$/.test(entry.name))
    .map((entry) => path.join(entry.parentPath, entry.name));
}

/** Collects the icons whose names stand in the source, and fails on a name that its set does not have. */
export function collectIcons(root: string): IconifyJSON[] {
  const sets = installedSets(root);
  const wanted = new Map<string, Set<string>>();
  for (const file of sourceFiles(path.join(root, 'src'))) {
    for (const [, , set, name] of readFileSync(file, 'utf8').matchAll(ICON_NAME)) {
      if (!set || !name || !sets.has(set)) continue;
      wanted.set(set, (wanted.get(set) ?? new Set()).add(name));
    }
  }
  return [...wanted].map(([set, names]) => {
    const icons = getIcons(
      require(`@iconify-json/${set}/icons.json`) as IconifyJSON,
      [...names].sort(),
      true,
    );
    const missing = icons?.not_found ?? [];
    if (!icons || missing.length > 0) throw new Error(`Unknown icons in "${set}": ${missing.join(', ')}`);
    return icons;
  });
}

/** Serves the used icons as one module, so that the interface never fetches an icon at run time. */
export function icons(): Plugin {
  let root = '';
  return {
    name: 'noterra-icons',
    configResolved(config) {
      root = config.root;
    },
    resolveId: (id) => (id === VIRTUAL_ID ? `\0${VIRTUAL_ID}` : undefined),
    load(id) {
      if (id !== `\0${VIRTUAL_ID}`) return;
      return `export const iconSets = ${JSON.stringify(collectIcons(root))};`;
    },
    handleHotUpdate({ file, server, modules }) {
      const module = server.moduleGraph.getModuleById(`\0${VIRTUAL_ID}`);
      if (!module || !/\.tsx?$/.test(file)) return;
      server.moduleGraph.invalidateModule(module);
      return modules;
    },
  };
}
