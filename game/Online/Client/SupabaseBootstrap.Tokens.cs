/*
 * Obtains tokens by anonymous sign-up or refresh and adopts them as the session. Both paths send
 * an AuthRequest and pass a successful reply to TryAdoptAuthResponse, which checks it, stores it
 * and only then replaces the shared session record. The in-flight flags keep each operation
 * single, while other callers wait for them to clear. A refresh tries the current token and then
 * the previous one, and asks for recovery when the server has rejected both.
 */
using System.Runtime.InteropServices;
using static Vantor.Online.SupabaseLog;

namespace Vantor.Online;

// Signing up and refreshing: one of each at a time, and later callers share its result.
public sealed partial class SupabaseBootstrap
{
    const int ShortestSessionSeconds = 60;

    /// <summary>
    /// Looked for as substrings of the reply body, whatever field they stand in.
    /// </summary>
    static readonly string[] CredentialRejections =
    [
        "invalid_grant", "refresh_token_not_found", "refresh_token_already_used", "session_not_found", "session_expired",
        "user_not_found", "user_banned", "bad_jwt",
    ];

    bool refreshInFlight, signUpInFlight;

    /// <summary>
    /// Separates a verdict on the token from a passing failure. The body must contain a brace, so a
    /// plain text page from something in between is not taken for one. A 400 with
    /// {"error":"invalid_grant"} counts; the same body with a 500 does not.
    /// </summary>
    public static bool IsCredentialRejection(long code, string body) =>
        code is 400 or 401 or 403 && body != null && body.Contains('{') && CredentialRejections.Any(body.Contains);

    /// <summary>
    /// Anon keeps the request out of CheckCredentials, which would start or await the very refresh
    /// being made. Probe lets it through while offline or in maintenance.
    /// </summary>
    static NetRequest AuthRequest(string label, string path, object body) =>
        new() { Channel = Auth, Label = label, Path = path, Json = WireJson.Write(body), Auth = NetAuth.Anon, Probe = true };

    /// <summary>
    /// A second caller waits for the first and returns without signing up again; it has to read the
    /// result from the session state.
    /// </summary>
    IEnumerator SignInAnonymously()
    {
        if (signUpInFlight)
        {
            while (signUpInFlight) yield return null;
            yield break;
        }
        signUpInFlight = true;
        try
        {
            yield return SignUpRoutine();
        }
        finally
        {
            signUpInFlight = false;
        }
    }

    IEnumerator SignUpRoutine()
    {
        // Checked again here, because the state may have changed while the vault was being opened.
        if (SessionEstablished || SupabaseSessionStore.HasAccountAnchor || IsSignedOut) yield break;
        Decide(Auth, "Creating a brand new anonymous account.",
            "No refresh token, no account anchor, and the credential store works. A genuinely fresh start.");
        var about = new AnonymousSignupMetadata
        {
            platform = RuntimeInformation.RuntimeIdentifier,
            app_version = Application.Version,
            engine_version = RuntimeInformation.FrameworkDescription,
        };
        NetResponse response = NetResponse.None;
        yield return syncPass.Guarded(Send(
            AuthRequest("anonymous sign-up", "/auth/v1/signup", new AnonymousSignupRequest { data = about }), r => response = r));

        // A failed call leaves the account state as it is, so sign-up can be tried again. A
        // successful reply that cannot be adopted leads to recovery, because an account may now
        // exist on the server and another sign-up would add a second.
        if (!response.Ok)
            Warn(Auth, $"Anonymous sign-up did not complete ({response.Outcome}, HTTP {response.Code}); nothing was created.");
        else if (TryAdoptAuthResponse(response.Text, "sign-up", null))
        {
            Ok(Auth, $"New anonymous account created: {UserId}.");
            OnSessionEstablished("created");
        }
        else if (!RequiresAccountRecovery) EnterRecoveryRequired("anonymous_signup_response_invalid");
    }

    IEnumerator EnsureValidAccessToken()
    {
        if (IsAuthenticated && TokenNeedsRenewal) yield return RefreshSessionRoutine();
    }

    // The client runs the refresh itself, so a caller that is stopped half-way cannot lose the new tokens.
    IEnumerator RefreshSessionRoutine()
    {
        // Without a refresh token this returns at once unless a refresh is already running.
        // Callers learn the result from the session, not from here.
        if (RefreshToken.Length > 0 && !refreshInFlight) StartRoutine(RefreshOnce());
        while (refreshInFlight) yield return null;
    }

    IEnumerator RefreshOnce()
    {
        refreshInFlight = true;
        try
        {
            // The current token goes first. With current B and previous A the list is B, A; empty
            // and repeated tokens drop out, so none is sent twice.
            yield return TryRefreshTokens([.. new[] { RefreshToken, PreviousRefreshToken }.Where(token => token.Length > 0).Distinct()]);
        }
        finally
        {
            refreshInFlight = false;
        }
    }

    /// <summary>
    /// Moves on to the next token only after a clear rejection. Any other failure ends the attempt
    /// with all credentials kept, since it says nothing about the token.
    /// </summary>
    IEnumerator TryRefreshTokens(string[] candidates)
    {
        // Kept for the reference check below: adopting a reply and clearing the session both put
        // another record in its place.
        SupabaseSessionStore.Record refreshed = session;
        foreach ((int index, string token) in candidates.Index())
        {
            string which = $"candidate {index + 1}/{candidates.Length}";
            NetResponse response = NetResponse.None;
            yield return syncPass.Guarded(Send(AuthRequest($"token refresh ({which})", "/auth/v1/token?grant_type=refresh_token",
                new RefreshRequest { refresh_token = token }), r => response = r));

            // The player has left that account meanwhile.
            if (!ReferenceEquals(session, refreshed)) yield break;
            if (response.Ok)
            {
                // No other token is tried even if adoption fails, as the server has accepted this
                // one. TryAdoptAuthResponse has then already logged why.
                TryAdoptAuthResponse(response.Text, "refresh", token);
                yield break;
            }
            if (!IsCredentialRejection(response.Code, response.Text))
            {
                // A passing failure must not overwrite the stronger states of recovery and
                // deletion.
                if (!RequiresAccountRecovery && !deletionInFlight) AccountState = SupabaseAccountState.Offline;
                Think(Auth, $"Refresh failed operationally ({response.Outcome}, HTTP {response.Code}); every "
                    + "credential is kept and the connection loop will try again.");
                yield break;
            }
            Warn(Auth, $"Refresh credential rejected ({which}), HTTP {response.Code}.");
        }
        // The server did delete the account; only its answer was lost.
        if (Preferences.GetString(CareerScope.Key(DeletionAskedKey)) == UserId) ForgetDeletedAccount();
        else EnterRecoveryRequired("refresh_credentials_rejected");
    }

    /// <summary>
    /// Checks the reply, saves it, then replaces the session; a false return leaves the old record
    /// in memory. usedRefreshToken becomes the fallback for the next refresh and is null after a
    /// sign-up.
    /// </summary>
    bool TryAdoptAuthResponse(string responseText, string context, string? usedRefreshToken)
    {
        static bool Refuse(string why)
        {
            Warn(Session, why);
            return false;
        }

        // A reply of JSON null becomes an empty response and fails the token check below;
        // malformed JSON gives null.
        var reply = Parse(responseText, Session, $"Failed to parse {context} response", new SupabaseAuthResponse());
        if (reply == null) return false;
        if (string.IsNullOrWhiteSpace(reply.access_token) || string.IsNullOrWhiteSpace(reply.refresh_token))
            return Refuse($"{context} response did not contain a complete token pair.");
        if (reply.user is not { id: { } userId } || !SupabaseSessionStore.IsValidUserId(userId))
            return Refuse($"{context} response had no valid user id.");

        // The stored anchor outranks the session's user id. If neither is a valid id, as at a
        // first sign-up, there is nothing to compare and the reply's user is accepted.
        string expected = SupabaseSessionStore.HasAccountAnchor ? KnownUserId : UserId;
        if (SupabaseSessionStore.IsValidUserId(expected) && !SupabaseSessionStore.SameUser(expected, userId))
        {
            SupabaseSessionStore.RememberAccountAnchor(expected);
            EnterRecoveryRequired("authentication_returned_different_user");
            return Refuse($"Refused unexpected account switch during {context}.");
        }

        SupabaseSessionStore.Record record = RecordOf(reply, usedRefreshToken);
        if (!SupabaseSessionStore.TrySave(record, out string error))
        {
            // The account exists although its tokens were not saved. The anchor makes later starts
            // ask for recovery instead of creating another account.
            SupabaseSessionStore.RememberAccountAnchor(userId);
            EnterRecoveryRequired(error);
            return Refuse($"Could not persist the {context} session safely ({error}).");
        }
        session = record;
        Preferences.Delete(CareerScope.Key(DeletionAskedKey));    // it still exists
        EnterState(deletionInFlight ? SupabaseAccountState.Deleting : SupabaseAccountState.Ready);
        Step(Session, $"{context} session adopted and stored (generation {record.generation}).");
        return true;
    }

    /// <summary>
    /// The reply must have passed the checks above. The lifetime is preferred to the absolute
    /// expiry: at 1000, expires_in 3600 gives 4600. With expires_in 0, an expires_at of 5000 is
    /// used as it is. An expires_in of 10, or neither value, gives 1060, the 60-second minimum.
    /// </summary>
    SupabaseSessionStore.Record RecordOf(SupabaseAuthResponse reply, string? usedRefreshToken) => new()
    {
        generation = session.generation + 1,
        accessToken = reply.access_token!,
        refreshToken = reply.refresh_token!,
        previousRefreshToken = usedRefreshToken ?? "",
        userId = reply.user!.id!,
        expiresAt = reply.expires_in < 1 && reply.expires_at >= 1
            ? reply.expires_at
            : OnlineClock.NowUnix + Math.Max(reply.expires_in, ShortestSessionSeconds),
        isAnonymous = reply.user.is_anonymous,
    };
}
