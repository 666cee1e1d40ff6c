import type { TaskPriority, TaskStatus } from './taskVocabulary.ts';

export interface ChecklistItem {
  id: string;
  text: string;
  done: boolean;
}

export interface RepeatRule {
  frequency: 'daily' | 'weekly' | 'monthly';
  interval: number;
  /** The last calendar day on which the task repeats. */
  until?: string;
  /** The series' own date of a repeat that was moved alone: the next one counts from there. */
  scheduled_due?: string;
  /** The day of a monthly series, which shorter months only cut. */
  month_day?: number;
}

export interface Task {
  id: string;
  title: string;
  /** The visible text, followed by hidden marks (see description/markers.ts). */
  description: string;
  status: TaskStatus;
  priority: TaskPriority;
  assignee_name: string | null;
  assignee_id: string | null;
  /** A day "YYYY-MM-DD" or a moment. */
  due_date: string | null;
  estimated_hours: number | null;
  checklist: ChecklistItem[];
  repeat_rule: RepeatRule | null;
  depends_on: string[];
  is_archived: boolean;
  is_pinned?: boolean;
  workspace_id: string;
  user_id: string;
  created_at: string;
  updated_at: string;
}
