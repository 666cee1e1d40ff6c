import { type ReactNode, useMemo } from 'react';
import { SurfaceRow } from '../../../ui/layout/ListSurface.tsx';
import { LongList } from '../../../ui/layout/LongList.tsx';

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

const HEAD = -1;

/** Labelled groups of rows as one long list, however many groups and rows there are. */
export function FoldingGroups<Shown extends Group>(props: FoldingGroupsProps<Shown>) {
  const { groups, folded, rowHeight, head, children } = props;
  const lines = useMemo(() => {
    const all: { id: string; group: Shown; index: number }[] = [];
    for (const group of groups) {
      all.push({ id: group.key, group, index: HEAD });
      if (folded[group.key]) continue;
      for (let index = 0; index < group.items.length; index++) all.push({ id: group.items[index].id, group, index });
    }
    return all;
  }, [groups, folded]);

  return (
    <LongList rows={lines} rowHeight={rowHeight} gap={0}>
      {({ group, index }) =>
        index === HEAD ? (
          head(group)
        ) : (
          <SurfaceRow isFirst={index === 0} isLast={index === group.items.length - 1}>
            {children(group, index)}
          </SurfaceRow>
        )
      }
    </LongList>
  );
}
