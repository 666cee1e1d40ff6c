/*
 * Shows the fixed words and examples that stand beside the sign-in form. It takes no props and
 * keeps no state of its own; `tx` turns the Russian source texts into the user's language.
 * SignInScreen mounts it only while the main panel is open, in a deferred render after the form.
 */
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { Logo } from '../../ui/controls/Logo.tsx';
import { ExampleShowcase } from '../../ui/text/ExampleShowcase.tsx';

/** What Duroz is good for, told to those who don't know it yet. */
export function ProductPromise() {
  const { tx } = useLanguage();
  return (
    <section className="sign-in-promise" aria-labelledby="promise">
      <div className="flex items-center gap-3">
        <Logo size={32} alt="" />
        <p className="font-display font-semibold">DOROZ</p>
        <p className="text-muted text-small">{tx('Личное. Семья. Команда.')}</p>
      </div>
      <h2 id="promise" className="sign-in-promise-title">
        {tx('Меньше рутины.')}
        <br />
        <span className="text-accent-text">{tx('Больше сделанного.')}</span>
      </h2>
      <p className="max-w-md text-muted">
        {tx('Скажите своими словами. Duroz поможет собрать задачи, найти вещи и материалы, подготовить документы.')}
      </p>
      <ExampleShowcase />
    </section>
  );
}
