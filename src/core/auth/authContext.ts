import type { Session, User } from '@supabase/supabase-js';
import { createContext, useContext } from 'react';

/** The signed-in person's own row of `profiles`. */
export interface Profile {
  id: string;
  full_name: string;
  company_id: string | null;
  created_at: string;
  updated_at: string;
  onboarding_completed: boolean;
  invite_code?: string;
  block_chat_invites?: boolean;
  block_team_invites?: boolean;
  block_chat_share?: boolean;
  avatar_url: string | null;
  hide_online?: boolean;
  last_seen_at?: string | null;
  nickname?: string | null;
  use_nickname?: boolean;
  frequency_open?: boolean;
}

/** `error` is a text for the user, null on success. */
export interface AccountResult {
  error: string | null;
}

export interface AuthContextValue {
  session: Session | null;
  user: User | null;
  profile: Profile | null;
  /** True once a real row was read; a profile made from the account's own data stands in until then. */
  profileHydrated: boolean;
  loading: boolean;
  /** The user came back through a recovery link and has not set a new password yet. */
  passwordRecovery: boolean;
  emailLinkError: string | null;
  signIn(email: string, password: string): Promise<AccountResult>;
  signInWithGoogle(): Promise<AccountResult>;
  signUp(email: string, password: string, fullName: string): Promise<AccountResult & { needsConfirmation: boolean }>;
  verifyEmailOtp(email: string, code: string): Promise<AccountResult>;
  resendConfirmation(email: string): Promise<AccountResult>;
  resetPassword(email: string): Promise<AccountResult>;
  requestPasswordChange(currentPassword: string): Promise<AccountResult>;
  changeEmail(newEmail: string, password: string): Promise<AccountResult>;
  deleteAccount(password: string): Promise<AccountResult>;
  signOut(): Promise<void>;
  finishPasswordRecovery(): void;
  refreshProfile(): Promise<void>;
  /** Changes the profile held in memory; the caller stores the change itself. */
  applyProfilePatch(patch: Partial<Profile>): void;
  completeOnboarding(): Promise<void>;
}

export const AuthContext = createContext<AuthContextValue | null>(null);

export function useAuth(): AuthContextValue {
  const value = useContext(AuthContext);
  if (!value) throw new Error('useAuth must be used within AuthProvider');
  return value;
}
