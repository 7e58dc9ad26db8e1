/*
 * Saves and clears the session and guards the account anchor. A save checks the record, then the
 * anchor, copies the current primary to the backup, writes the primary and only then sets the
 * anchor. Tokens go to the credential vault, while the anchor and the signed-out marker are kept
 * in Preferences. Both kinds of key pass through CareerScope.
 */
using static Vantor.Online.SupabaseLog;

namespace Vantor.Online;

/// <summary>
/// The stored session, in two vault slots so that a torn write leaves one whole. The anchor pins a career to its account:
/// a store that is damaged or wiped is never taken for a first launch.
/// </summary>
public static partial class SupabaseSessionStore
{
    internal const string SignedOutKey = "Vantor.Supabase.SignedOut";
    const string AccountAnchorKey = "Vantor.Supabase.AccountAnchorUserId";
    const int CurrentVersion = 2;

    /// <summary>
    /// Built at each use, so the slots follow whatever scope CareerScope applies at that moment.
    /// </summary>
    public static string PrimaryVaultKey => CareerScope.VaultKey("auth_session_v2_primary");
    public static string BackupVaultKey => CareerScope.VaultKey("auth_session_v2_backup");
    public static string AccountAnchorUserId => Preferences.GetString(CareerScope.Key(AccountAnchorKey)).Trim();
    /// <summary>
    /// Stored text that is not a valid id counts as no anchor, so RememberAccountAnchor may
    /// overwrite it.
    /// </summary>
    public static bool HasAccountAnchor => IsValidUserId(AccountAnchorUserId);

    /// <summary>The player chose to play without an account.</summary>
    public static bool IsSignedOut => Preferences.GetInt(CareerScope.Key(SignedOutKey)) == 1;

    public static bool IsValidUserId(string? value) => Guid.TryParse(value, out _);

    /// <summary>
    /// Compares the ids as text, ignoring case and outer spaces. A null on the right matches
    /// nothing; the left must not be null.
    /// </summary>
    public static bool SameUser(string left, string? right) =>
        string.Equals(left.Trim(), right?.Trim(), StringComparison.OrdinalIgnoreCase);

    /// <summary>
    /// The error is a short code, empty on success; the longer warning goes only to the log. On
    /// success the caller's record takes on the values that were stored.
    /// </summary>
    public static bool TrySave(Record record, out string error)
    {
        (error, string warning) = Save(record);
        if (error.Length > 0) Warn(Session, warning);
        return error.Length == 0;
    }

    /// <summary>Once set, the anchor never moves.</summary>
    public static void RememberAccountAnchor(string userId)
    {
        if (!IsValidUserId(userId)) Think(Session, $"Not anchoring {Quote(userId)}: it is not a valid user id.");
        else if (IsAnchoredElsewhere(userId))
        {
            Think(Session, $"Leaving the account anchor on {AccountAnchorUserId}; a request to re-anchor to {userId} is ignored "
                + "because the anchor is the one thing that must never move under the player.");
        }
        else if (HasAccountAnchor) Think(Session, $"Account anchor re-confirmed on {userId}; it was already set.");
        else
        {
            // Reached only with a valid id and no valid anchor. Another account can be anchored
            // only after ClearCredentials has removed the old one.
            Preferences.SetString(CareerScope.Key(AccountAnchorKey), userId.Trim());
            Preferences.Save();
            Ok(Session, $"Account anchor set to {userId}; this device now owns that account.");
        }
    }

    /// <summary>
    /// The result covers the two vault deletes only. The anchor, if asked for, is removed even when
    /// a delete fails.
    /// </summary>
    public static bool ClearCredentials(bool clearAccountAnchor)
    {
        Step(Session, $"Deleting stored credentials (account anchor {(clearAccountAnchor ? "also cleared" : "kept")}).");
        // The single & runs the second delete even when the first fails. With && a surviving
        // backup could be loaded again as the session.
        bool deleted = SupabaseCredentialVault.TryDelete(PrimaryVaultKey) & SupabaseCredentialVault.TryDelete(BackupVaultKey);
        if (clearAccountAnchor) Preferences.Delete(CareerScope.Key(AccountAnchorKey));
        Preferences.Save();
        Ok(Session, $"Credentials cleared (all vault deletes reported success: {deleted}).");
        return deleted;
    }

    public static void MarkSignedOut()
    {
        // IsSignedOut tests for exactly this 1. The credentials in the vault are left as they are.
        Preferences.SetInt(CareerScope.Key(SignedOutKey), 1);
        Preferences.Save();
        Ok(Session, "Saved the signed-out marker; automatic account creation is now disabled.");
    }

    public static void ClearSignedOutMarker()
    {
        Preferences.Delete(CareerScope.Key(SignedOutKey));
        Preferences.Save();
    }

    /// <summary>
    /// False while there is no anchor, which lets the first account be saved and anchored.
    /// </summary>
    static bool IsAnchoredElsewhere(string? userId) => HasAccountAnchor && !SameUser(AccountAnchorUserId, userId);

    static (string Error, string Warning) Save(Record? record)
    {
        bool hasToken = !string.IsNullOrWhiteSpace(record?.refreshToken);
        if (record == null || !hasToken || !IsValidUserId(record.userId))
        {
            return ("invalid_session_record", "Refusing to save an incomplete session record "
                + $"(record null={record == null}, user {Quote(record?.userId)}, refresh token present={hasToken}).");
        }
        if (IsAnchoredElsewhere(record.userId))
            return ("account_anchor_mismatch",
                $"Refusing to save credentials for user {record.userId}: this device is anchored to {AccountAnchorUserId}.");

        // Works on a copy, so a failed save leaves the caller's record as it was. A generation of
        // 0 becomes 1 and 7 stays 7: the caller must raise it at each rotation, because loading
        // prefers the higher one.
        Record stored =
            record with { version = CurrentVersion, generation = Math.Max(1, record.generation), updatedAt = OnlineClock.NowUnix };
        Step(Session, $"Saving session generation {stored.generation} for user {stored.userId}.");
        // The backup must come before the primary write, which overwrites the only other copy of
        // the current session.
        if (!BackUpPrimary())
            return ("credential_backup_write_failed",
                "Backup write failed, so the primary is left untouched rather than becoming the only copy.");
        if (!SupabaseCredentialVault.TryWrite(PrimaryVaultKey, Serialize(stored)))
            return ("credential_primary_write_failed", "Primary credential write failed; the session is not durable.");

        // Anchoring waits for the primary write, so a failed save cannot tie the device to an
        // account whose credentials were not stored.
        RememberAccountAnchor(stored.userId);
        record.version = stored.version;
        record.generation = stored.generation;
        record.updatedAt = stored.updatedAt;
        record.checksum = stored.checksum;
        Ok(Session, $"Session stored: user {stored.userId}, generation {stored.generation}, "
            + $"expires {UnixMoment(stored.expiresAt)}, checksum {Head(stored.checksum)}.");
        return ("", "");
    }

    /// <summary>
    /// With primary 5 and backup 4, saving 6 leaves primary 6 and backup 5. True also when there
    /// was nothing valid to copy; a damaged primary is then not copied, so an older good backup
    /// survives.
    /// </summary>
    static bool BackUpPrimary()
    {
        if (ReadSlot(PrimaryVaultKey, "primary (pre-write)").Record is not { } primary)
        {
            Think(Session, "No valid existing primary to back up; writing straight to the primary slot.");
            return true;
        }
        Decide(Session, $"Copying the current primary (generation {primary.generation}) into the backup slot first.",
            "If the primary write is interrupted, the backup still holds a complete, checksummed credential set: "
            + "that redundancy is the whole reason two slots exist.");
        return SupabaseCredentialVault.TryWrite(BackupVaultKey, Serialize(primary));
    }
}
