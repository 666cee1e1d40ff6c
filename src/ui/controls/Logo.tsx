/**
 * Draws the app icon as a square image with rounded or fully circular corners; an empty alt marks
 * it as decoration and hides it from screen readers.
 */
interface LogoProps {
  size?: number;
  className?: string;
  alt?: string;
  shape?: 'squircle' | 'circle';
}

export function Logo({ size = 36, className, alt = 'Duroz', shape = 'squircle' }: LogoProps) {
  return (
    <img
      src="/icons/icon-192.png"
      width={size}
      height={size}
      alt={alt}
      aria-hidden={alt === '' || undefined}
      draggable={false}
      className={className}
      style={{ width: size, height: size, borderRadius: shape === 'circle' ? '50%' : '22%' }}
    />
  );
}
