/*
 * Takes a «Материалы: …» list and a «Откуда → Куда» route out of an order, leaving the rest to be
 * read as the task alone. The route is cut first, the list is looked for in what remains, and the
 * parsed lines then share one pair of places.
 */
import { parsePrepareList } from '../../../../core/tasks/materials/parseLines.ts';
import type { ResourceLine } from '../../../../core/tasks/materials/resourceLine.ts';
import { russian } from '../../../../core/text/russianPattern.ts';
import { movementWords } from '../../../../core/warehouse/movementWords.ts';

const ARROW = '(?:→|->|—|–)';
const ROUTE = russian`[.,;]? ?\<(?:откуда ?(?:${ARROW}|и|-) ?куда|маршрут):? (?<source>[^→>.\n]{2,80}?) ?${ARROW} ?(?<target>[^.\n]{2,80})\.?`;
/**
 * A dot ends the list unless a digit follows it, so «2.5 м кабеля» stays whole.
 */
const MATERIALS = russian`[.,;]? ?\<материалы:? (?<list>(?:[^.;\n]|\.\d){3,400})[.;]?`;

/** «2 лампы со склада на объект» */
export const SPOKEN_ROUTE = russian`\<(?:со?|из) (?<source>.{1,80}?) (?:на|в|для) (?!${movementWords(['cases'])})(?<target>.{1,80}?)(?:[.!?]|$)`;

interface TaskWithMaterials {
  /** The order without them. */
  task: string;
  lines: ResourceLine[];
}

/** «… Материалы: 2 кабеля и 4 разъёма. Откуда → Куда: склад → объект»: lines that stand beside the task. */
export function readListedMaterials(request: string): TaskWithMaterials {
  const { source = '', target = '' } = request.match(ROUTE)?.groups ?? {};
  const order = request.replace(ROUTE, '');
  const listed = order.match(MATERIALS)?.groups?.list;
  const lines = (listed && parsePrepareList(`подготовить ${listed.replace(SPOKEN_ROUTE, '')}`)?.lines) || [];
  // With no line parsed the request goes back whole, a matched route included, so the order loses
  // no words.
  if (lines.length === 0) return { task: request, lines: [] };
  const places = { source: source.trim(), target: target.trim() };
  // The route replaces the places a line came with, by empty strings if none was found.
  return {
    task: order.replace(MATERIALS, ''),
    lines: lines.map((line) => ({ ...line, ...places, assetId: null, reason: '' })),
  };
}
