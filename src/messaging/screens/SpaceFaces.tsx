/*
 * Turns a space and its people into what the chat screens show of them: a picture, a list of faces
 * and a word for its kind.
 */
import { tx } from '../../core/i18n/translate.ts';
import type { TeamFace } from '../../core/people/teamFaces.ts';
import type { Workspace } from '../../core/workspace/workspaceContext.ts';
import { TeamAvatar } from '../../ui/avatar/TeamAvatar.tsx';
import { workspaceInitials } from '../../ui/avatar/workspaceNames.ts';
import type { SpacePerson } from '../data/chatLists.ts';

interface SpaceFacesProps {
  space: Workspace;
  faces?: readonly TeamFace[];
  size: number;
}

/** The picture of a space's chat. */
export function SpaceFaces({ space, faces = [], size }: SpaceFacesProps) {
  return (
    <TeamAvatar
      name={space.name}
      url={space.avatar_url}
      faces={faces}
      size={size}
      fallback={workspaceInitials(space)}
    />
  );
}

/**
 * Keeps the order of the people and renames avatarUrl to url, the field that TeamFace uses.
 */
export const facesOf = (people: readonly SpacePerson[]): TeamFace[] =>
  people.map(({ id, name, avatarUrl }) => ({ id, name, url: avatarUrl }));

/**
 * Any purpose other than 'family', a missing one included, gets the word for a team.
 */
export const spaceKindLabel = (space: Workspace): string => tx(space.purpose === 'family' ? 'Семья' : 'Команда');
