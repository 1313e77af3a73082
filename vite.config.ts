import react from '@vitejs/plugin-react';
import { build, type Plugin } from 'vite';
import { defineConfig } from 'vitest/config';
import { icons } from './scripts/icons-plugin.ts';

const servicePort = process.env.NOTERRA_SERVICE_PORT ?? '5000';
process.env.VITE_LOCAL_SERVICE_URL ??= `http://localhost:${servicePort}`;

/** Builds the desktop application's shell beside its copy of the interface. */
const desktopShell = (): Plugin => ({
  name: 'noterra-desktop-shell',
  apply: 'build',
  async closeBundle() {
    await build({ configFile: 'desktop/vite.config.ts', logLevel: 'warn' });
  },
});

// "--mode desktop" builds the copy that the desktop application loads from its own files.
export default defineConfig(({ mode }) => ({
  base: mode === 'desktop' ? './' : '/',
  plugins: [react(), icons(), mode === 'desktop' && desktopShell()],
  server: { port: Number(process.env.PORT ?? 3001), strictPort: true },
  preview: { port: Number(process.env.PORT ?? 3001), strictPort: true },
  build: {
    outDir: mode === 'desktop' ? 'dist/desktop' : 'dist/web',
    emptyOutDir: true,
    chunkSizeWarningLimit: 1500,
  },
  test: {
    include: ['{src,service,desktop,scripts,tests}/**/*.test.{ts,tsx}'],
    environment: 'node',
  },
}));
