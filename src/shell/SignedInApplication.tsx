import { GuardianProvider } from '../assistant/chat/card/GuardianProvider.tsx';
import { CallProvider } from '../calls/controller/CallProvider.tsx';
import { CallScreen } from '../calls/screen/CallScreen.tsx';
import type { Profile } from '../core/auth/authContext.ts';
import { WorkspaceProvider } from '../core/workspace/WorkspaceProvider.tsx';
import { PresenceProvider } from '../messaging/presence/PresenceProvider.tsx';
import { UpdateGate } from '../profile/update/UpdateGate.tsx';
import { MainFrame } from './frame/MainFrame.tsx';
import { useStartupDuties } from './useStartupDuties.ts';

/** Everything behind the sign-in; loaded only for those who are through it. */
export default function SignedInApplication({ profile }: { profile: Profile }) {
  useStartupDuties();
  return (
    <PresenceProvider profile={profile}>
      <CallProvider profile={profile}>
        <WorkspaceProvider>
          <GuardianProvider>
            <UpdateGate>
              <MainFrame profile={profile} />
            </UpdateGate>
          </GuardianProvider>
        </WorkspaceProvider>
        <CallScreen />
      </CallProvider>
    </PresenceProvider>
  );
}
