import { AUTO_SERVICE } from './catalogue/autoService.ts';
import { BEAUTY_SALON } from './catalogue/beautySalon.ts';
import { CLEANING_FACILITY } from './catalogue/cleaningFacility.ts';
import { CONSTRUCTION } from './catalogue/construction.ts';
import { ECOMMERCE_SELLERS } from './catalogue/ecommerceSellers.ts';
import { EQUIPMENT_RENTAL } from './catalogue/equipmentRental.ts';
import { HORECA_COFFEE } from './catalogue/horecaCoffee.ts';
import { IT_DIGITAL } from './catalogue/itDigital.ts';
import { LOGISTICS_DELIVERY } from './catalogue/logisticsDelivery.ts';
import { LOW_VOLTAGE } from './catalogue/lowVoltage.ts';
import { MANUFACTURING_WORKSHOP } from './catalogue/manufacturingWorkshop.ts';
import type { IndustryTemplate } from './industryTemplate.ts';

/** In the order of the dialog's list. */
export const INDUSTRY_TEMPLATES: readonly IndustryTemplate[] = [
  IT_DIGITAL,
  ECOMMERCE_SELLERS,
  MANUFACTURING_WORKSHOP,
  HORECA_COFFEE,
  CLEANING_FACILITY,
  BEAUTY_SALON,
  LOGISTICS_DELIVERY,
  CONSTRUCTION,
  LOW_VOLTAGE,
  AUTO_SERVICE,
  EQUIPMENT_RENTAL,
];
