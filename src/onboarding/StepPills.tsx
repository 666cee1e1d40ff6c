/** Where the user is in a few steps; `current` counts from 0. */
export function StepPills({ count, current }: { count: number; current: number }) {
  const look = (step: number) => {
    if (step === current) return 'w-5 bg-accent';
    return step < current ? 'w-1.5 bg-accent/45' : 'w-1.5 bg-border';
  };
  return (
    <div aria-hidden className="flex items-center gap-1">
      {[...Array(count).keys()].map((step) => (
        <span key={step} className={`h-1.5 rounded-full transition-all duration-220 ${look(step)}`} />
      ))}
    </div>
  );
}
