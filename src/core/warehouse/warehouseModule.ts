import { enqueueMutation } from '../offline/enqueueMutation.ts';
import { addAsset, changeAsset, removeAsset } from './assets.ts';
import { loadAssistantWarehouse, loadRecentInventoryEvents } from './assistantWarehouse.ts';
import { addMovement, changeMovement, createInventoryBatch, removeMovement } from './movements.ts';
import { addSection, changeSection } from './sections.ts';
import { loadLocalWarehouse, seedCanonicalWarehouse } from './warehouseCache.ts';

/** Reading and writing of stock and money, for code that loads it when first needed. Its names are older than the functions'. */
export const warehouseDataModule = Object.freeze({
  createInventoryBatch,
  enqueueMutation,
  loadLocalWarehouse,
  loadDorozWarehouse: loadAssistantWarehouse,
  loadRecentInventoryEvents,
  offlineCreateAsset: addAsset,
  offlineCreateInventoryEvent: addMovement,
  offlineCreateSection: addSection,
  offlineDeleteAsset: removeAsset,
  offlineDeleteInventoryEvent: removeMovement,
  offlineUpdateAsset: changeAsset,
  offlineUpdateInventoryEvent: changeMovement,
  offlineUpdateSection: changeSection,
  seedCanonicalWarehouse,
});
