import { useWorkspace } from '../../../core/workspace/workspaceContext.ts';
import { workspaceKind } from '../../../core/workspace/workspaceKind.ts';

/** A team keeps a stock of goods; a person or a family keeps things. */
export const useIsBusiness = (): boolean => workspaceKind(useWorkspace().currentWorkspace) === 'team';
