/*
 * Draws up to two text fields for the route of a movement, with one error below them for both. It
 * keeps no state: the text comes from the form and each keystroke goes back as a partial change.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { routeFieldLabels } from '../../../core/warehouse/eventRoute.ts';
import { Field } from '../../../ui/controls/Field.tsx';
import { TextInput } from '../../../ui/controls/TextInput.tsx';
import { bringIntoView } from '../../../ui/layout/bringIntoView.ts';
import type { MovementForm } from './movementForm.ts';

interface EventRouteFieldsProps {
  form: MovementForm;
  onChange: (fields: Partial<MovementForm>) => void;
  error: string | null;
}

/** Where the goods come from and where they go, in the words of the movement's type. */
export function EventRouteFields({ form, onChange, error }: EventRouteFieldsProps) {
  const captions = routeFieldLabels(form.type);
  // A type without a caption for a place has no field there, but the form keeps the text it held.
  // Typing "A" at the source sends { source: 'A' } and leaves the target alone.
  const field = (place: 'source' | 'target') =>
    captions[place] && (
      <Field label={tx(captions[place])}>
        {(id) => (
          <TextInput
            id={id}
            value={form[place]}
            onChange={(text) => onChange({ [place]: text })}
            placeholder={tx(captions[place])}
          />
        )}
      </Field>
    );
  // The error is keyed by its text, so a different message mounts a new paragraph and is brought
  // into view again.
  return (
    <div>
      <div className="grid grid-cols-[repeat(auto-fit,minmax(8.5rem,1fr))] gap-2">
        {field('source')}
        {field('target')}
      </div>
      {error && (
        <p key={error} ref={bringIntoView} role="alert" className="mt-1.5 text-danger text-small">
          {error}
        </p>
      )}
    </div>
  );
}
