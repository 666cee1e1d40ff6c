interface LogoProps {
  size: number;
  className?: string;
  shape?: 'squircle' | 'circle';
}

/** Stands beside the product's name, or a text that says more: a screen reader passes it over. */
export function Logo({ size, className, shape = 'squircle' }: LogoProps) {
  return (
    <img
      src="/icons/icon-192.png"
      width={size}
      height={size}
      alt=""
      aria-hidden
      draggable={false}
      className={className}
      style={{ width: size, height: size, borderRadius: shape === 'circle' ? '50%' : '22%' }}
    />
  );
}
