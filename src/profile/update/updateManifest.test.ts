/*
 * Checks the rules for update manifests: which ones are accepted, how their fields are tidied,
 * which links may be installed and when a build counts as newer. The functions read the backend's
 * address from the settings, so a stub of window supplies it before the tests run and is removed
 * after them.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { isNewerBuild, isValidUpdateLink, parseUpdateManifest } from './updateManifest.ts';

const RELEASES = 'https://project.backend.example/storage/v1/object/public/app-releases';
const release = { versionCode: 61, versionName: '2.0.11', apkUrl: `${RELEASES}/Doroz.apk` };

beforeAll(() => {
  // The address ends in a slash on purpose of the stub's shape: backendUrl() cuts it off before
  // the path is added.
  vi.stubGlobal('window', { __DUROZ__: { backendUrl: 'https://project.backend.example/' } });
});
afterAll(() => void vi.unstubAllGlobals());

// Each row holds a title, the raw value and the fields expected from it, or null where the
// manifest must be refused. A blank versionName, as in the row with older names, falls back to
// version.
test.each([
  ['as published', { ...release, notes: ' Быстрее ', publishedAt: '2026-09-10' }, { notes: 'Быстрее' }],
  ['a number written as text', { ...release, versionCode: '61' }, { versionCode: 61, notes: '', publishedAt: '' }],
  [
    'older names of its fields',
    { versionCode: 61, version: ' 2.0.11 ', versionName: ' ', url: release.apkUrl },
    release,
  ],
  ['no build', { ...release, versionCode: 0 }, null],
  ['no name', { ...release, versionName: '' }, null],
  ['a package from elsewhere', { ...release, apkUrl: 'https://elsewhere.example/Doroz.apk' }, null],
  ['a list', [release], null],
  ['nothing', null, null],
])('a manifest with %s', (_, value, expected) => {
  const manifest = parseUpdateManifest(value);
  // toMatchObject compares only the fields listed in the row, so the others may hold anything.
  if (expected) expect(manifest).toMatchObject(expected);
  else expect(manifest).toBeNull();
});

// The link is parsed before it is compared. "/../chat-attachments/" resolves to a path outside
// app-releases and fails, and the host must match as a whole, so an ending in "backend.example" is
// not enough.
test.each([
  [`${RELEASES}/Doroz.apk`, true],
  [`${RELEASES.replace('https', 'http')}/Doroz.apk`, false],
  [`${RELEASES.replace('project.', 'project.backend.example.evil.')}/Doroz.apk`, false],
  ['https://evilbackend.example/storage/v1/object/public/app-releases/Doroz.apk', false],
  ['https://project.backend.example/x/storage/v1/object/public/app-releases/Doroz.apk', false],
  [`${RELEASES}/../chat-attachments/Doroz.apk`, false],
  ['Doroz.apk', false],
])('%s may be installed: %s', (link, isAllowed) => expect(isValidUpdateLink(link)).toBe(isAllowed));

test('only a higher build is newer', () => {
  // An equal build is not newer, and NaN is refused rather than compared.
  expect([61, 60, 59, Number.NaN].map((remote) => isNewerBuild(remote, 60))).toEqual([true, false, false, false]);
});
