/*
 * Pins down the letters and labels that stand in for people and spaces without a picture.
 */
import { expect, test } from 'vitest';
import { avatarInitials } from './avatarInitials.ts';
import { workspaceInitials, workspaceLabel } from './workspaceNames.ts';

// A name with a blank inside goes through `initialsOf`, which drops 'ИП' and leaves one letter. A
// single word gives its first two letters.
test.each([
  ['анна крылова', 'АК'],
  ['Пётр Сергеевич Соколов', 'ПС'],
  ['марина', 'МА'],
  ['ИП Зайцева', 'З'],
  ['  ', '?'],
  [null, '?'],
])('%j is drawn as %s', (name, initials) => expect(avatarInitials(name)).toBe(initials));

// Unlike a person, a team of one word gets one letter. An empty name takes both its label and its
// letter from 'Команда'.
test.each([
  [null, 'Личное', 'Я'],
  [{ type: 'personal', name: 'Анна' } as const, 'Личное', 'Я'],
  [{ type: 'team', name: 'мастерская лес' } as const, 'мастерская лес', 'МЛ'],
  [{ type: 'team', name: 'Мастерская «Лес»' } as const, 'Мастерская «Лес»', 'МЛ'],
  [{ type: 'team', name: 'Лес & Дом' } as const, 'Лес & Дом', 'ЛД'],
  [{ type: 'team', name: 'Склад' } as const, 'Склад', 'С'],
  [{ type: 'team', name: 'ООО «Ремонт плюс»' } as const, 'ООО «Ремонт плюс»', 'РП'],
  [{ type: 'team', name: 'ООО' } as const, 'ООО', 'О'],
  [{ type: 'team', name: '' } as const, 'Команда', 'К'],
])('the space %j', (workspace, label, initials) => {
  expect([workspaceLabel(workspace), workspaceInitials(workspace)]).toEqual([label, initials]);
});
