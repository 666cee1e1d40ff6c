/** How many items one step of a job handles. */
export const JOB_STEP_SIZE = 25;
