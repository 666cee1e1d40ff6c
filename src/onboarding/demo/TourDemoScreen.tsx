/*
 * Chooses the sample screen for a tour view. The chat view gets AssistantChatDemo on its own, and
 * the others are looked up in a table and placed inside DemoFrame.
 */
import type { ComponentType } from 'react';
import type { TourView } from '../tour/tourOrder.ts';
import { AssistantChatDemo } from './AssistantChatDemo.tsx';
import { CashDemo } from './CashDemo.tsx';
import { DemoFrame } from './DemoFrame.tsx';
import { DocumentsDemo } from './DocumentsDemo.tsx';
import { ResourcesDemo } from './ResourcesDemo.tsx';
import { SecurityDemo } from './SecurityDemo.tsx';
import { TasksDemo } from './TasksDemo.tsx';
import { TeamChatDemo } from './TeamChatDemo.tsx';

/**
 * The Record type demands an entry for each view except 'chat', so a new TourView fails to compile
 * until it has a demo here.
 */
const FRAMED_DEMOS: Record<Exclude<TourView, 'chat'>, ComponentType> = {
  team_chat: TeamChatDemo,
  tasks: TasksDemo,
  resources: ResourcesDemo,
  analytics: CashDemo,
  documents: DocumentsDemo,
  profile: SecurityDemo,
};

/** The sample content under a tour. It reads and writes nothing; the steps find its parts by their `data-tour`. */
export function TourDemoScreen({ view }: { view: TourView }) {
  // Must come before the lookup: it narrows `view` to the keys of the table.
  if (view === 'chat') return <AssistantChatDemo />;
  const Demo = FRAMED_DEMOS[view];
  // CashDemo, shown for 'analytics', is the one demo whose frame is marked usable.
  return (
    <DemoFrame usable={Demo === CashDemo}>
      <Demo />
    </DemoFrame>
  );
}
