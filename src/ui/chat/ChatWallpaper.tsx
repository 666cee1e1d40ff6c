/** The background of a chat; what the user chose for it comes from the stylesheet. */
export function ChatWallpaper({ className = '' }: { className?: string }) {
  return (
    <div aria-hidden className={`pointer-events-none absolute inset-0 z-0 overflow-hidden bg-bg ${className}`}>
      <div className="chat-wallpaper absolute inset-0" />
    </div>
  );
}
