/** Ids of an `in` filter travel in the address, whose length gateways limit. */
const IDS_PER_REQUEST = 100;

export function inSlices<Item>(items: readonly Item[], size = IDS_PER_REQUEST): Item[][] {
  return Array.from({ length: Math.ceil(items.length / size) }, (_, at) => items.slice(at * size, (at + 1) * size));
}
