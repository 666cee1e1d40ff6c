import tailwind from '@tailwindcss/vite';
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { contentPolicy } from './scripts/contentPolicy.ts';
import { licenseNotices } from './scripts/licenseNotices.ts';
import { serviceWorkerBuild } from './scripts/serviceWorkerBuild.ts';

// The start page names its share picture by the public address where the build knows it.
process.env.VITE_WEB_ORIGIN ??= '';

/** What the first screen needs comes in two files, of which the libraries outlast most versions. */
const firstScreen = [
  { name: 'libraries', tags: ['$initial' as const], test: /node_modules/, priority: 1 },
  { name: 'start', tags: ['$initial' as const] },
];

/**
 * What is opened every day comes in one file each. Left to itself, the builder makes a hundred small ones of it, and a phone
 * waits longer for their turn than for their content. An earlier line takes what later ones share with it.
 */
const everydayScreens = [
  { name: 'frame', test: /SignedInApplication\.tsx$/ },
  { name: 'assistant', test: /components\/ChatView\.tsx$/ },
  { name: 'profile', test: /ProfileView\.tsx$/ },
  { name: 'chats', test: /DirectChatView\.tsx$/ },
  { name: 'work', test: /(WorkView|TasksTab|StockTab|MoneyTab)\.tsx$/ },
];

/** Whoever starts the server for the first time would read how long parts of the build took, and what shares a file. */
const checks = { bundlerTimings: false, ineffectiveDynamicImport: false };

/** `npm run check` refuses patterns that these cannot read, since no build translates them. */
const OLDEST_BROWSERS = ['safari16', 'chrome110', 'firefox115'];

export default defineConfig({
  plugins: [react(), tailwind(), licenseNotices(), contentPolicy(), serviceWorkerBuild()],
  // Workers load their parts one by one too.
  worker: { format: 'es', rolldownOptions: { checks } },
  build: {
    target: OLDEST_BROWSERS,
    outDir: 'dist',
    sourcemap: false,
    // A part that loads later must not fail for the sake of its few lines of style.
    cssCodeSplit: false,
    // The writers of documents are large and load when somebody exports.
    chunkSizeWarningLimit: 4000,
    rolldownOptions: {
      output: { codeSplitting: { groups: [...firstScreen, ...everydayScreens] } },
      checks,
    },
  },
});
