/**
 * Keeps a name on one line and cuts it with an ellipsis.
 */
interface DisplayNameProps {
  name: string;
  className?: string;
}

export function DisplayName({ name, className = '' }: DisplayNameProps) {
  return <span className={`block min-w-0 truncate ${className}`}>{name}</span>;
}
