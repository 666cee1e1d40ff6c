import { enqueueMutation } from '../offline/enqueueMutation.ts';
import { offlineCreateAsset, offlineDeleteAsset, offlineUpdateAsset } from './assets.ts';
import { loadDorozWarehouse, loadRecentInventoryEvents } from './assistantWarehouse.ts';
import {
  createInventoryBatch,
  offlineCreateInventoryEvent,
  offlineDeleteInventoryEvent,
  offlineUpdateInventoryEvent,
} from './movements.ts';
import { offlineCreateSection, offlineUpdateSection } from './sections.ts';
import { loadLocalWarehouse, seedCanonicalWarehouse } from './warehouseCache.ts';

/** Reading and writing of stock and money, for code that loads it when first needed. */
export const warehouseDataModule = Object.freeze({
  createInventoryBatch,
  enqueueMutation,
  loadLocalWarehouse,
  loadDorozWarehouse,
  loadRecentInventoryEvents,
  offlineCreateAsset,
  offlineCreateInventoryEvent,
  offlineCreateSection,
  offlineDeleteAsset,
  offlineDeleteInventoryEvent,
  offlineUpdateAsset,
  offlineUpdateInventoryEvent,
  offlineUpdateSection,
  seedCanonicalWarehouse,
});
