// @vitest-environment happy-dom
import { beforeEach, describe, expect, test } from 'vitest';
import { APP_WEB_ORIGIN } from '../appIdentity.ts';
import { isValidEmail } from './authForm.ts';
import { clearLocalUserKeys } from './clearLocalUserKeys.ts';
import { detectEmailLinkType, emailLinkLandingPath, emailRedirectUrl, parseEmailLinkParams } from './emailLinks.ts';
import { fallbackProfile, mergeNicknameChoice, nicknameFromMetadata } from './loadProfile.ts';
import { readCompletedTours, saveCompletedTours, shouldShowOnboarding, vudoOnboardingDone } from './onboardingFlags.ts';

// The tests share one localStorage, and a tour or flag left by one would change what the next one
// sees.
beforeEach(() => localStorage.clear());

describe('Links of account mails', () => {
  // The type must be a known one, and the token must not be blank: %20 decodes to a single space
  // and gives null.
  test.each([
    ['?token_hash=h&type=magiclink', { token_hash: 'h', type: 'magiclink' }],
    ['?token_hash=h&type=other', null],
    ['?token_hash=%20&type=signup', null],
  ])('%s', (query, link) => expect(parseEmailLinkParams(query)).toEqual(link));

  // The type can come from the hash or from the query, in any letter case, so EMAIL_CHANGE is read
  // as email_change. An unknown type such as invite gives null.
  test.each([
    ['#reset-password', '', 'recovery'],
    ['', '?type=EMAIL_CHANGE', 'email_change'],
    ['', '?type=signup', 'signup'],
    ['', '?type=invite', null],
  ])('%j %j is %s', (hash, query, type) => expect(detectEmailLinkType(hash, query)).toBe(type));

  test('They lead back to the public address, for a developer to their own', () => {
    expect(emailRedirectUrl('recovery', 'http://localhost:5174/')).toBe('http://localhost:5174/?type=recovery');
    // An origin that is not the developer's own is replaced by the public address, and the type
    // email is written as signup.
    expect(emailRedirectUrl('email', 'https://elsewhere.example')).toBe(`${APP_WEB_ORIGIN}/?type=signup`);
    expect([emailLinkLandingPath('recovery'), emailLinkLandingPath('invite')]).toEqual(['/?type=recovery', '/']);
  });
});

describe('First steps', () => {
  const person = { known: true, userId: 'u1', completedOnProfile: false };

  test('The wizard is for a person who is new everywhere', () => {
    expect(shouldShowOnboarding(person)).toBe(true);
    expect(shouldShowOnboarding({ ...person, completedOnProfile: true })).toBe(false);
    expect(shouldShowOnboarding({ ...person, known: false })).toBe(false);
    // One finished tour is enough to count as not new. An explicit toursDone, as two lines below,
    // takes precedence over the stored tours, but not over the onboarding flag set after it.
    saveCompletedTours('u1', ['chat']);
    expect(shouldShowOnboarding(person)).toBe(false);
    expect(shouldShowOnboarding({ ...person, toursDone: false })).toBe(true);
    vudoOnboardingDone('u1');
    expect(shouldShowOnboarding({ ...person, toursDone: false })).toBe(false);
  });

  test('Damaged flags count as none', () => {
    // This value parses but is not a list, while the next one is cut off and doesn't parse. Both
    // read as an empty list instead of throwing.
    localStorage.setItem('doroz_completed_tours:u1', '{"a":1}');
    expect(readCompletedTours('u1')).toEqual([]);
    localStorage.setItem('doroz_completed_tours:u1', '["chat",1');
    expect(readCompletedTours('u1')).toEqual([]);
  });
});

describe('Nicknames', () => {
  const user = { id: 'u1', phone: '+7916', user_metadata: {} } as unknown as Parameters<typeof fallbackProfile>[0];

  test('The account names its person by what it has', () => {
    expect(fallbackProfile(user).full_name).toBe('+7916');
    // An empty phone counts as missing, so the general word for a user is taken.
    expect(fallbackProfile({ ...user, phone: '' }).full_name).toBe('Пользователь');
    expect(nicknameFromMetadata({ nickname: 'а'.repeat(60), use_nickname: true })).toEqual({
      nickname: 'а'.repeat(40),
      use_nickname: true,
    });
    // A blank nickname switches use_nickname off even though the metadata asks for it; otherwise
    // the person would appear without a name.
    expect(nicknameFromMetadata({ nickname: ' ', use_nickname: true }).use_nickname).toBe(false);
  });

  test('A choice made here outlives a backend that does not store it', () => {
    // Undefined stands for a field the backend did not return, so the held choice fills it. A
    // loaded false is an answer and wins over the held true.
    const loaded = { ...fallbackProfile(user), nickname: undefined, use_nickname: undefined };
    const held = { ...loaded, nickname: 'Серый', use_nickname: true };
    expect(mergeNicknameChoice(held, loaded)).toMatchObject({ nickname: 'Серый', use_nickname: true });
    expect(mergeNicknameChoice(held, { ...loaded, use_nickname: false }).use_nickname).toBe(false);
  });
});

test('Sign-out takes what belongs to the person and leaves the settings of the device', () => {
  // Not all of these carry the id u1: the last two go whoever signs out.
  const gone = ['doroz_workspace_id:u1', 'doroz_onboarding:u1', 'vezeviri_workspace_id', 'doroz_dm_seeded:x'];
  // An id in the key doesn't decide alone: the requests entry of u1 stays, and so does the
  // onboarding flag of u2.
  const kept = ['app_language', 'doroz.requests.v1.u1', 'doroz_onboarding:u2', 'doroz_theme'];
  for (const key of [...gone, ...kept]) localStorage.setItem(key, '1');
  clearLocalUserKeys('u1');
  // Both sides are sorted because the order in which storage lists its keys is not part of the
  // rule.
  expect(Object.keys(localStorage).sort()).toEqual(kept.sort());
});

// Spaces around the address and non-Latin letters are accepted. The domain needs a dot with no
// empty part, as in example..com, and a second @ is refused.
test.each([
  ['ivan@example.com', true],
  [' ivan@example.co.uk ', true],
  ['иван@почта.рф', true],
  ['ivan@example', false],
  ['ivan example.com', false],
  ['a@b@c.ru', false],
  ['ivan@example..com', false],
])('%j is an address: %s', (text, valid) => expect(isValidEmail(text)).toBe(valid));
