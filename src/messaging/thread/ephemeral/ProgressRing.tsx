/** The ring around a round video, filled clockwise from the top. It takes its colour from `className`. */
export function ProgressRing({ share, className }: { share: number; className: string }) {
  return (
    <svg
      aria-hidden="true"
      viewBox="0 0 100 100"
      className={`pointer-events-none absolute inset-0 -rotate-90 ${className}`}
    >
      <circle
        cx={50}
        cy={50}
        r={46}
        fill="none"
        strokeWidth={2.8}
        pathLength={1}
        strokeDasharray={`${Math.min(1, share)} 1`}
      />
    </svg>
  );
}
