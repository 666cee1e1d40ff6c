/** A plain JSON schema: one type for each field, closed objects. Services differ in what else they understand. */
export interface FieldSchema {
  type: 'string' | 'number' | 'integer' | 'boolean' | 'array' | 'object';
  description?: string;
  enum?: readonly string[];
  minimum?: number;
  maximum?: number;
  maxItems?: number;
  maxLength?: number;
  items?: FieldSchema;
  properties?: Record<string, FieldSchema>;
  required?: string[];
  additionalProperties?: false;
}

type Limits = Omit<FieldSchema, 'type' | 'description'>;

export const text = (description?: string, limits: Limits = {}): FieldSchema => ({
  type: 'string',
  ...(description && { description }),
  ...limits,
});
export const oneOf = (codes: readonly string[], description?: string): FieldSchema =>
  text(description, { enum: codes });
export const number = (description?: string, limits: Limits = {}): FieldSchema => ({
  ...text(description, limits),
  type: 'number',
});
export const flag = (description?: string): FieldSchema => ({ ...text(description), type: 'boolean' });
export const list = (items: FieldSchema, maxItems: number, description?: string): FieldSchema => ({
  ...text(description, { items, maxItems }),
  type: 'array',
});
export const record = (properties: Record<string, FieldSchema>, required: string[] = []): FieldSchema => ({
  type: 'object',
  properties,
  required,
  additionalProperties: false,
});
