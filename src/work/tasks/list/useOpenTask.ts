import { useEffect, useState } from 'react';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { useOpenCardRequest } from '../../../ui/cards/useOpenCardRequest.ts';

export type OpenTask = ReturnType<typeof useOpenTask>;

interface Opened {
  task: Task;
  /** Opened to answer an invitation. */
  handshakeOnly: boolean;
  /** How often the open steps were asked for: each time the card shows them anew. */
  stepsCalls: number;
}

/** The task whose card is open. It follows the list: what a colleague changes shows in the card too. */
export function useOpenTask(tasks: readonly Task[], active: boolean, onRequested: () => void) {
  const [opened, setOpened] = useState<Opened | null>(null);
  /** The list has had the task of the card. */
  const [listedId, setListedId] = useState<string>();
  const openId = opened?.task.id;
  const isListed = openId !== undefined && tasks.some(({ id }) => id === openId);
  if (isListed && openId !== listedId) setListedId(openId);

  useOpenCardRequest('task', active, tasks, (task, { handshakeOnly = false }) => {
    onRequested();
    setOpened({ task, handshakeOnly, stepsCalls: 0 });
  });

  useEffect(() => {
    setOpened((shown) => {
      const row = shown && tasks.find(({ id }) => id === shown.task.id);
      return row && row !== shown.task ? { ...shown, task: row } : shown;
    });
  }, [tasks]);

  /** A card may finish its work when another one has taken its place already. */
  const change = (id: string, next: (shown: Opened) => Opened | null) =>
    setOpened((shown) => (shown?.task.id === id ? next(shown) : shown));

  return {
    opened,
    isTrashed: openId !== undefined && openId === listedId && !isListed,
    open: (task: Task) => setOpened({ task, handshakeOnly: false, stepsCalls: 0 }),
    openAtSteps: (task: Task) =>
      setOpened((shown) => ({ task, handshakeOnly: false, stepsCalls: (shown?.stepsCalls ?? 0) + 1 })),
    update: (task: Task) => change(task.id, (shown) => ({ ...shown, task })),
    endHandshake: ({ id }: Task) => change(id, (shown) => ({ ...shown, handshakeOnly: false })),
    close: ({ id }: Task) => change(id, () => null),
  };
}
