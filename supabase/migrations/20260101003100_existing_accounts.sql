-- People who signed up before these tables stood here get what a new account gets.
select public.furnish_account(id) from auth.users;
