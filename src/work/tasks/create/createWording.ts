/*
 * Holds the texts of the creation dialog for each kind of workspace, as source strings that the
 * dialog passes through tx when it draws them.
 */
import type { WorkspaceKind } from '../../../core/workspace/workspaceKind.ts';

/**
 * The table is a Record over WorkspaceKind, so a new kind doesn't compile until it has all four
 * texts.
 */
export interface CreateWording {
  title: string;
  placeholder: string;
  assignees: string;
  materials: string;
}

/** A team works on tasks, a family on shared errands, a person alone on plans. */
export const CREATE_WORDING_TEXTS: Record<WorkspaceKind, CreateWording> = {
  team: {
    title: 'Новая задача',
    placeholder: 'Например: согласовать смету',
    assignees: 'Исполнители',
    materials: 'Материалы для задачи',
  },
  family: {
    title: 'Новое общее дело',
    placeholder: 'Например: спланировать выходные',
    assignees: 'Кто возьмёт на себя',
    materials: 'Вещи для дела',
  },
  personal: {
    title: 'Новый план',
    placeholder: 'Например: записаться на занятие',
    assignees: 'Исполнители',
    materials: 'Вещи для дела',
  },
};
