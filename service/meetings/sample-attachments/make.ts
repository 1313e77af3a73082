// Prints the resume of the sample candidate: npx node service/meetings/sample-attachments/make.ts
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { chromium } from '@playwright/test';
import { findBrowser } from '../../../scripts/browser.ts';

const browser = await chromium.launch({ executablePath: findBrowser() });
const page = await browser.newPage();
// As a file URL, the page can refer to its neighbours by relative paths.
await page.goto(pathToFileURL(path.join(import.meta.dirname, 'resume.html')).href);
// A page size set in the page's CSS wins over the default paper format.
await page.pdf({ path: path.join(import.meta.dirname, 'resume.pdf'), preferCSSPageSize: true });
await browser.close();
