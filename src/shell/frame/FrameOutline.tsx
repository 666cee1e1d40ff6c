import { Loader } from '../../ui/controls/Loader.tsx';
import './frame.css';

/** The bars of the frame without words, where they will stand once it is known what they say. */
export function FrameOutline() {
  return (
    <div className="h-dvh bg-bg">
      <div className="frame" data-dock>
        <div className="dock" />
        <div className="frame-column">
          <div className="frame-header">
            <div className="frame-bar">
              <span />
            </div>
          </div>
          <div className="frame-main justify-center">
            <Loader compact />
          </div>
        </div>
      </div>
    </div>
  );
}
