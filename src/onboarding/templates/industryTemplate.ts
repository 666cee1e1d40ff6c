export interface TemplateSampleItem {
  name: string;
  /** The name of its section. */
  category: string;
  unit: string;
  quantity: number;
  minQuantity?: number;
  description?: string;
}

/** A ready warehouse for one trade. Its texts are Russian, and translated for whoever sees or applies it. */
export interface IndustryTemplate {
  id: string;
  title: string;
  subtitle: string;
  description: string;
  icon: string;
  sphere: string;
  /** Sections of the stock. */
  categories: string[];
  baseAccounts: string[];
  sampleItems: TemplateSampleItem[];
  /** Units and expense items are advice: nothing is written from them. */
  units: string[];
  expenseCategories: string[];
}

export type TemplateContent = Omit<IndustryTemplate, 'id'>;

type SampleRow = [
  name: string,
  category: string,
  unit: string,
  quantity: number,
  minQuantity: number,
  description: string,
];

export const samples = (rows: SampleRow[]): TemplateSampleItem[] =>
  rows.map(([name, category, unit, quantity, minQuantity, description]) => ({
    name,
    category,
    unit,
    quantity,
    minQuantity,
    description,
  }));
