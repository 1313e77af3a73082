/** Words that end up in the titles of jobs rather than in anything else. */
export const JOB_TITLE =
  /\b(?:accountant|advis[eo]r|analyst|architect|assistant|chef|clerk|consultant|coordinator|designer|developer|director|driver|electrician|engineer|head of|lead|manager|mechanic|nurse|officer|operator|representative|specialist|supervisor|teacher|technician)s?\b/i;
