/*
 * Draws the round buttons of a call and hands their presses to the call's own functions. An
 * incoming call gets a pair to decline or accept; every other phase gets the microphone toggle, a
 * camera toggle for video calls, and the key that hangs up. No state is kept here: what the
 * toggles show comes from the call.
 */
import Mic from 'lucide-react/icons/mic';
import MicOff from 'lucide-react/icons/mic-off';
import Phone from 'lucide-react/icons/phone';
import Video from 'lucide-react/icons/video';
import VideoOff from 'lucide-react/icons/video-off';
import type { ReactNode } from 'react';
import { tx } from '../../core/i18n/translate.ts';
import type { CallKind, CallState } from '../../core/navigation/callContext.ts';

const RED = 'bg-danger text-card';
const GREEN = 'bg-success text-card';
/**
 * The look changes through `aria-pressed` on the button, which carries the `group` class; without
 * either, a pressed toggle would look like an unpressed one.
 */
const TOGGLE = 'bg-text/12 backdrop-blur-md group-aria-pressed:bg-text group-aria-pressed:text-card';
const ICON = { size: 28, 'aria-hidden': true } as const;

const receiverDown = <Phone {...ICON} strokeWidth={1} className="rotate-135 fill-current" />;

export function CallKeys({ call, kind }: { call: CallState; kind: CallKind }) {
  // The two rows have different React keys, so their buttons are made anew when the phase changes
  // and focus does not pass from an answering key to a tool.
  if (call.phase === 'in') {
    return (
      <div key="answers" className="flex gap-20">
        <CallKey label={tx('Отклонить')} hasCaption look={RED} onClick={call.reject}>
          {receiverDown}
        </CallKey>
        <CallKey label={tx('Ответить', { context: 'call' })} hasCaption look={GREEN} onClick={call.accept}>
          {kind === 'video' ? <Video {...ICON} /> : <Phone {...ICON} strokeWidth={1} className="fill-current" />}
        </CallKey>
      </div>
    );
  }
  // Both flags mean that something is off, so a pressed key stands for a silent microphone or a
  // dark camera. The label names what the next press will do.
  const { muted, camOff } = call;
  return (
    <div key="tools" className={kind === 'video' ? 'flex w-68 max-w-full justify-between' : 'flex gap-10'}>
      <CallKey
        label={muted ? tx('Включить микрофон') : tx('Выключить микрофон')}
        look={TOGGLE}
        isPressed={muted}
        onClick={call.toggleMute}
      >
        {muted ? <MicOff {...ICON} /> : <Mic {...ICON} />}
      </CallKey>
      {kind === 'video' && (
        <CallKey
          label={camOff ? tx('Включить камеру') : tx('Выключить камеру')}
          look={TOGGLE}
          isPressed={camOff}
          onClick={call.toggleCam}
        >
          {camOff ? <VideoOff {...ICON} /> : <Video {...ICON} />}
        </CallKey>
      )}
      <CallKey label={tx('Завершить звонок')} look={RED} onClick={call.hangup}>
        {receiverDown}
      </CallKey>
    </div>
  );
}

interface CallKeyProps {
  label: string;
  /**
   * Shows the label under the icon as well; without it the label is there for screen readers
   * alone.
   */
  hasCaption?: boolean;
  look: string;
  /**
   * Undefined marks a plain key, which ignores the second click of a double one. False is a toggle
   * that is off, and toggles take every click. A press from the keyboard has a click count of 0
   * and passes in both cases.
   */
  isPressed?: boolean;
  onClick(): void;
  children: ReactNode;
}

function CallKey({ label, hasCaption, look, isPressed, onClick, children }: CallKeyProps) {
  return (
    <button
      type="button"
      aria-label={label}
      aria-pressed={isPressed}
      // «Завершить звонок» appears where «Ответить» stood: the second half of a double tap must not press it.
      onClick={({ detail }) => (detail < 2 || isPressed !== undefined) && onClick()}
      className="group grid justify-items-center gap-2 rounded-sheet text-small"
    >
      <span className={`grid size-18 place-items-center rounded-full transition group-active:scale-95 ${look}`}>
        {children}
      </span>
      {hasCaption && label}
    </button>
  );
}
