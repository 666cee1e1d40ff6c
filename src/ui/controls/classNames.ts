import { type ClassValue, clsx } from 'clsx';
import { extendTailwindMerge } from 'tailwind-merge';

/** The merger has to know our type sizes, else it takes `text-small` for a colour and drops it beside `text-muted`. */
const merge = extendTailwindMerge({
  extend: {
    theme: {
      text: ['caption', 'small', 'body', 'title', 'heading', 'figure', 'field'],
      radius: ['chip', 'control', 'card', 'sheet'],
      shadow: ['card', 'raised'],
    },
  },
});

/** Joins class names; where two utilities set the same property, the later one wins. */
export function mergeClassNames(...names: ClassValue[]): string {
  return merge(clsx(names));
}
