-- Only notices and the history write sums, and no client calls it.
revoke execute on function public.written_roubles from public, anon, authenticated;
