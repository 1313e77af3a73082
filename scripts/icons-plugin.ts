import { readdirSync } from 'node:fs';
import { createRequire } from 'node:module';
import path from 'node:path';
import type { IconifyJSON } from '@iconify/types';
import { getIconData } from '@iconify/utils';
import type { Plugin } from 'vite';

const ICON_MODULE = 'virtual:icon/';
const ICON_NAME = /(["'`])([a-z][a-z0-9]*(?:-[a-z0-9]+)*):([a-z0-9]+(?:-[a-z0-9]+)*)\1/g;
const require = createRequire(import.meta.url);

/**
 * Gives each file the icons whose names stand in it, one module per icon: nothing is fetched at run time, and a
 * screen's icons load with the screen. A name that its set does not have fails the build.
 */
export function icons(): Plugin {
  // Icon sets are the installed @iconify-json packages; other texts with a colon are no icons.
  let sets = new Set<string>();
  const findIcon = (set: string, name: string) =>
    getIconData(require(`@iconify-json/${set}/icons.json`) as IconifyJSON, name);

  return {
    name: 'noterra-icons',
    enforce: 'pre',
    configResolved({ root }) {
      sets = new Set(readdirSync(path.join(root, 'node_modules/@iconify-json')));
    },
    transform(code, id) {
      if (!/\.tsx?($|\?)/.test(id) || id.includes('/node_modules/')) return;
      const names = new Set<string>();
      for (const [, , set, name] of code.matchAll(ICON_NAME)) {
        if (!set || !name || !sets.has(set)) continue;
        if (!findIcon(set, name)) this.error(`Unknown icon "${set}:${name}"`);
        names.add(`${set}:${name}`);
      }
      if (names.size === 0) return;
      const imports = [...names].map((name) => `\nimport '${ICON_MODULE}${name}';`);
      return { code: code + imports.join(''), map: null };
    },
    resolveId: (id) => (id.startsWith(ICON_MODULE) ? `\0${id}` : undefined),
    load(id) {
      if (!id.startsWith(`\0${ICON_MODULE}`)) return;
      const name = id.slice(ICON_MODULE.length + 1);
      const [set = '', icon = ''] = name.split(':');
      return {
        code: `import { addIcon } from '@iconify/react/offline';
addIcon('${name}', ${JSON.stringify(findIcon(set, icon))});`,
        moduleSideEffects: true,
      };
    },
  };
}
