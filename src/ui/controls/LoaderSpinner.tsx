import { Logo } from './Logo.tsx';

/** Two rings that turn against each other around the logo, or around a dot where the logo would be too small. */
export function LoaderSpinner({ size }: { size: number }) {
  const line = size >= 36 ? 2 : 1.6;
  const dot = Math.max(6, Math.round(size * 0.28));
  return (
    <span
      aria-hidden
      className="relative inline-grid shrink-0 place-items-center"
      style={{ width: size, height: size }}
    >
      <span
        className="loader-ring absolute inset-0 rounded-full border-current border-dashed opacity-35"
        style={{ borderWidth: line }}
      />
      <span
        className="loader-arc absolute rounded-full border-transparent border-t-current border-r-current"
        style={{ borderWidth: line, inset: size >= 36 ? '9%' : 0 }}
      />
      {size >= 36 ? (
        <Logo size={Math.max(12, Math.round(size * 0.5))} alt="" className="loader-heart" />
      ) : (
        <span className="loader-heart rounded-full bg-current" style={{ width: dot, height: dot }} />
      )}
    </span>
  );
}
