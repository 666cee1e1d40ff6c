/*
 * Shows the current call as a full-size dialog and picks its content from the phase and kind of
 * the call. A live video call gets the two pictures; anything else, including a video call that is
 * still ringing or reconnecting, gets the avatar, name and status. The hint and the keys lie below
 * in both cases. All data comes from the call context, and nothing is stored here.
 */
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { type CallInfo, type CallState, useCall } from '../../core/navigation/callContext.ts';
import { Avatar } from '../../ui/avatar/Avatar.tsx';
import { ChatWallpaper } from '../../ui/chat/ChatWallpaper.tsx';
import { DialogFrame } from '../../ui/dialogs/DialogFrame.tsx';
import { RemoteAudio } from '../media/RemoteAudio.tsx';
import { VideoTile } from '../media/VideoTile.tsx';
import { CallKeys } from './CallKeys.tsx';
import { CallPlaque } from './CallPlaque.tsx';
import { callHintText, callStatusText } from './callScreenTexts.ts';
import './callScreen.css';

/** Lies over everything while a call is on. Dark in both themes, so that its keys read the same over a video. */
export function CallScreen() {
  const { tx } = useLanguage();
  const call = useCall();
  // Nothing is drawn without a call, or while the context asks to hold back the incoming call's
  // screen.
  if (!call?.info || call.suppressIncomingUi) return null;

  const { info } = call;
  // Depends on the phase and not on `liveAt` alone, since that time can still be set while a lost
  // connection is being restored. Null then brings back the wallpaper and the avatar and hides the
  // timer.
  const liveSince = call.phase === 'live' ? call.liveAt : null;
  return (
    <DialogFrame
      open
      layer="call"
      backdrop={false}
      aria-label={`${tx('Звонок')}: ${info.peerName}`}
      className="call-screen dark size-full items-center overflow-hidden bg-sunken px-6 text-center text-text outline-none"
    >
      {liveSince === null && <ChatWallpaper />}
      <RemoteAudio stream={call.remoteStream} />
      {liveSince !== null && info.kind === 'video' ? (
        <Pictures call={call} liveSince={liveSince} />
      ) : (
        <Person call={call} info={info} liveSince={liveSince} />
      )}
      <div className="relative mt-auto grid w-full grid-cols-1 justify-items-center gap-5 pt-4">
        <p className="min-h-5 text-muted text-small">{callHintText(call)}</p>
        <CallKeys call={call} kind={info.kind} />
      </div>
    </DialogFrame>
  );
}

/**
 * The waiting attribute is true or absent: `undefined` makes React leave it out, whereas false
 * would be written as text and still match a selector for its presence.
 */
function Person({ call, info, liveSince }: { call: CallState; info: CallInfo; liveSince: number | null }) {
  return (
    <>
      <div className="call-sheen absolute inset-0" />
      <div className="call-face relative" data-waiting={liveSince === null || undefined}>
        <Avatar name={info.peerName} url={info.peerAvatar} size={88} className="relative" />
      </div>
      <h2 className="relative max-w-full shrink-0 truncate font-semibold text-figure leading-tight tracking-tight">
        {info.peerName}
      </h2>
      <p role="status" className="relative mt-1 text-muted text-title">
        {callStatusText(call, info.kind)}
      </p>
      {liveSince !== null && <CallPlaque liveAt={liveSince} className="mt-[min(28px,2dvh)] bg-text/6" />}
    </>
  );
}

/**
 * The other side's picture fills the screen, and the user's own lies over it, mirrored. The own
 * tile is removed while the camera is off.
 */
function Pictures({ call, liveSince }: { call: CallState; liveSince: number }) {
  return (
    <>
      <VideoTile stream={call.remoteStream} className="absolute inset-0 size-full object-cover" />
      <div className="call-shade absolute inset-x-0 bottom-0" />
      {!call.camOff && (
        <VideoTile
          stream={call.localStream}
          mirror
          className="call-own-picture absolute right-4 rounded-card bg-card object-cover shadow-raised ring-1 ring-text/14"
        />
      )}
      <CallPlaque liveAt={liveSince} className="mt-4 bg-sunken/85 backdrop-blur-md" />
    </>
  );
}
