/*
 * Flattens groups into lines, a head followed by its items, so that one long list can draw them
 * all. The lines are built up to a limit, and the last of them raise it when they are mounted,
 * which builds more.
 */
import { type ReactNode, useMemo } from 'react';
import { SurfaceRow } from '../../../ui/layout/ListSurface.tsx';
import { LongList } from '../../../ui/layout/LongList.tsx';
import { NEAR_END, useGrowingLimit } from '../../../ui/layout/useGrowingLimit.ts';

interface Group {
  key: string;
  items: readonly { id: string }[];
}

interface FoldingGroupsProps<Shown extends Group> {
  groups: readonly Shown[];
  folded: Readonly<Record<string, boolean>>;
  rowHeight: number;
  head: (group: Shown) => ReactNode;
  children: (group: Shown, index: number) => ReactNode;
}

/**
 * Item indexes start at 0, so this one cannot be mistaken for an item.
 */
const HEAD = -1;

/** Labelled groups of rows as one long list, however many groups and rows there are. */
export function FoldingGroups<Shown extends Group>(props: FoldingGroupsProps<Shown>) {
  const { groups, folded, rowHeight, head, children } = props;
  const { limit, grow } = useGrowingLimit();
  // With a limit of 5 and two open groups of three items, the lines are a head, its three items
  // and the second head. The second group's items wait for a higher limit. A folded group takes
  // one line, and a key missing from the folded record means open.
  const lines = useMemo(() => {
    const all: { id: string; group: Shown; index: number; isNearEnd?: boolean }[] = [];
    for (const group of groups) {
      if (all.length >= limit) break;
      all.push({ id: group.key, group, index: HEAD });
      if (folded[group.key]) continue;
      for (let index = 0; index < group.items.length && all.length < limit; index++)
        all.push({ id: group.items[index].id, group, index });
    }
    // Marks the lines whose mounting calls grow. Below the limit everything is already listed, so
    // none is marked.
    if (all.length >= limit) for (const line of all.slice(-NEAR_END)) line.isNearEnd = true;
    return all;
  }, [groups, folded, limit]);

  // The last row is judged by the group's full length, so a group cut by the limit does not look
  // finished.
  return (
    <LongList rows={lines} rowHeight={rowHeight} gap={0}>
      {({ group, index, isNearEnd }) => (
        <div ref={isNearEnd ? grow : undefined}>
          {index === HEAD ? (
            head(group)
          ) : (
            <SurfaceRow isFirst={index === 0} isLast={index === group.items.length - 1}>
              {children(group, index)}
            </SurfaceRow>
          )}
        </div>
      )}
    </LongList>
  );
}
