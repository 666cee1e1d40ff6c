/*
 * Starts the duties of a signed-in session and nests the providers and gates around the main
 * frame. StartupGate keys this component by user id, so a change of user mounts it afresh and no
 * state in it passes from one person to the next.
 */
import { GuardianProvider } from '../assistant/chat/card/GuardianProvider.tsx';
import { CallProvider } from '../calls/controller/CallProvider.tsx';
import { CallScreen } from '../calls/screen/CallScreen.tsx';
import type { Profile } from '../core/auth/authContext.ts';
import { useIsNewcomer } from '../core/auth/useIsNewcomer.ts';
import { WorkspaceProvider } from '../core/workspace/WorkspaceProvider.tsx';
import { PresenceProvider } from '../messaging/presence/PresenceProvider.tsx';
import { UpdateGate } from '../profile/update/UpdateGate.tsx';
import { PushPermissionPrompt } from '../push/registration/PushPermissionPrompt.tsx';
import { usePushStart } from '../push/registration/usePushStart.ts';
import { MainFrame } from './frame/MainFrame.tsx';
import { SpaceGate } from './SpaceGate.tsx';
import { useRefusedLink } from './useRefusedLink.ts';
import { useStartupDuties } from './useStartupDuties.ts';

/** Everything behind the sign-in; loaded only for those who are through it. */
export default function SignedInApplication({ profile }: { profile: Profile }) {
  useStartupDuties();
  useRefusedLink();
  usePushStart(profile.id);
  // The question about notifications waits until the first-run wizard is done.
  const mayAskForPush = useIsNewcomer() === false;
  // The call screen stands inside CallProvider but outside the gates, so neither UpdateGate nor
  // SpaceGate can hold back a call. The prompt for notifications sits before SpaceGate and
  // therefore does not wait for the list of spaces.
  return (
    <PresenceProvider profile={profile}>
      <CallProvider profile={profile}>
        <WorkspaceProvider>
          <GuardianProvider>
            <UpdateGate>
              {mayAskForPush && <PushPermissionPrompt userId={profile.id} />}
              <SpaceGate>
                <MainFrame profile={profile} />
              </SpaceGate>
            </UpdateGate>
          </GuardianProvider>
        </WorkspaceProvider>
        <CallScreen />
      </CallProvider>
    </PresenceProvider>
  );
}
