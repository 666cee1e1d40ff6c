/**
 * A plain JSON schema: one type for each field, closed objects. Services differ in what else they understand, and servers
 * on one's own machine refuse all tools for one text or list with a limit of thousands: limits are the executors' matter.
 */
export interface FieldSchema {
  type: 'string' | 'number' | 'integer' | 'boolean' | 'array' | 'object';
  description?: string;
  enum?: readonly string[];
  minimum?: number;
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
export const list = (items: FieldSchema, description?: string): FieldSchema => ({
  ...text(description, { items }),
  type: 'array',
});
export const record = (properties: Record<string, FieldSchema>, required: string[] = []): FieldSchema => ({
  type: 'object',
  properties,
  ...(required.length > 0 && { required }),
  additionalProperties: false,
});
