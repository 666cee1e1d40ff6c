import react from '@vitejs/plugin-react';
import { defineConfig } from 'vitest/config';

/** Pages and components are tested in a document, everything else in plain Node; the journeys drive a real browser. */
export default defineConfig({
  plugins: [react()],
  test: {
    // These only end a test that hangs: the files run side by side and slow each other down.
    testTimeout: 480_000,
    hookTimeout: 240_000,
    // Servers and browsers wait for each other now and then: one file fewer would leave a core idle.
    maxWorkers: '100%',
    expect: { poll: { timeout: 60_000 } },
    setupFiles: 'src/core/testing/patience.ts',
    projects: [
      {
        extends: true,
        test: {
          name: 'rules',
          pool: 'threads',
          environment: 'node',
          include: ['src/**/*.test.ts', 'scripts/**/*.test.ts'],
        },
      },
      {
        extends: true,
        test: { name: 'components', pool: 'threads', environment: 'happy-dom', include: ['src/**/*.test.tsx'] },
      },
      {
        extends: true,
        test: { name: 'backend', environment: 'node', include: ['server/**/*.test.ts', 'supabase/**/*.test.ts'] },
      },
      {
        extends: true,
        test: { name: 'journeys', environment: 'node', include: ['e2e/**/*.test.ts'] },
      },
    ],
  },
});
