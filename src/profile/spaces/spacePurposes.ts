/*
 * Defines the purposes that a shared space can have, with their texts, and tells the purpose of a
 * given space. A shared space with no purpose stored counts as a team. The texts are kept as
 * source strings and need `tx` wherever they are shown.
 */
import { tx } from '../../core/i18n/translate.ts';
import type { Workspace } from '../../core/workspace/workspaceContext.ts';

/**
 * The type below is derived from this list, and its order is the order of the options.
 */
export const SPACE_PURPOSES = ['family', 'team'] as const;
export type SpacePurpose = (typeof SPACE_PURPOSES)[number];

export const PURPOSE_TEXTS = {
  family: {
    title: 'Семья',
    summary: 'Покупки и домашние дела',
    setUp: 'Настроить семью',
    explanation: 'Общий чат, покупки и домашние дела. Личные записи остаются в личном пространстве.',
    defaultName: 'Наша семья',
    create: 'Создать семейное пространство',
    openChat: 'Открыть чат семьи',
  },
  team: {
    title: 'Команда',
    summary: 'Задачи и документы',
    setUp: 'Настроить команду',
    explanation: 'Общий чат, поручения и документы. Доступ участников настраивается отдельно.',
    defaultName: 'Наша команда',
    create: 'Создать пространство команды',
    openChat: 'Открыть общий чат',
  },
};

/**
 * A function and not a constant, so that the labels are translated at the time of the call and not
 * once at import.
 */
export const purposeOptions = () => SPACE_PURPOSES.map((value) => ({ value, label: tx(PURPOSE_TEXTS[value].title) }));

/** None for a personal space. */
export const purposeOf = (space: Workspace | null): SpacePurpose | undefined =>
  space?.type === 'team' ? (space.purpose ?? 'team') : undefined;
