import { builtInterface } from './built.ts';
import { findTakenPort } from './ports.ts';

// Runs the local service, which also hands out the built interface. With "dev", this comes from Vite's development
// server, which shows changes to the code at once.
const problem = await findTakenPort();
if (problem) {
  console.error(problem);
  process.exit(1);
}

const isDevelopment = process.argv.includes('dev');
if (isDevelopment) {
  const { createServer } = await import('vite');
  await (await createServer({ logLevel: 'warn' })).listen();
}
// The service starts while the interface is being built.
const interfaceToShow = isDevelopment ? undefined : builtInterface();
const { startService } = await import('../service/main.ts');
await startService(interfaceToShow);
