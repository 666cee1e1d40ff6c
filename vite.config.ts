import tailwind from '@tailwindcss/vite';
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { serviceWorkerBuild } from './scripts/serviceWorkerBuild.ts';

// The start page names its share picture by the public address where the build knows it.
process.env.VITE_WEB_ORIGIN ??= '';

export default defineConfig({
  plugins: [react(), tailwind(), serviceWorkerBuild()],
  build: { target: 'es2022', outDir: 'dist', sourcemap: false },
});
