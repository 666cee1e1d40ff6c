/*
 * Pure rules over membership rows: which sections a member sees, and which members a search finds.
 * In `visible_tabs`, null means that all sections are open and an empty list that none is.
 */
import { normalizeWorkArea } from '../../core/tasks/taskVocabulary.ts';
import { normalizeText } from '../../core/text/normalizeText.ts';
import { MEMBER_SECTIONS, type TeamMember } from '../../core/workspace/members.ts';
import type { People } from './loadProfileCabinet.ts';

export const lacksSections = (row: TeamMember): boolean => row.status === 'active' && row.visible_tabs?.length === 0;

export const openSections = (row: TeamMember): string[] => row.visible_tabs ?? MEMBER_SECTIONS.map(({ id }) => id);

/**
 * Null is first spelled out as the full list, so the result is an explicit list even when
 * everything is open. A reopened section goes to the end.
 */
export function toggledSections(row: TeamMember, section: string): string[] {
  const open = openSections(row);
  return open.includes(section) ? open.filter((id) => id !== section) : [...open, section];
}

export function searchMembers(rows: TeamMember[], people: People, query: string): TeamMember[] {
  // A blank query becomes an empty string, which each row with its texts contains, so all members
  // stay listed.
  const wanted = normalizeText(query).trim();
  return rows.filter((row) => {
    const person = people[row.member_id ?? ''];
    const texts = [person?.name, person?.code ?? row.invite_code, row.invited_email, normalizeWorkArea(row.uchastok)];
    return texts.some((text) => normalizeText(text ?? '').includes(wanted));
  });
}
