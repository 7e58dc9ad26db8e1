/*
 * Turns the two credential slots into one verdict when a session is loaded. Load reads both slots,
 * takes the valid record with the higher generation and checks its user against the account
 * anchor. With no valid record it works out the reason from what the slots showed and from whether
 * an anchor exists. Loading can also write: a valid record on a device without an anchor sets it.
 */
using static Vantor.Online.SupabaseLog;
using Result = Vantor.Online.SupabaseSessionLoadResult;

namespace Vantor.Online;

/// <summary>
/// Only Success comes with a record. NotFound is the one result that means a first launch, so it
/// needs two readable, empty slots and no anchor.
/// </summary>
public enum SupabaseSessionLoadResult { Success, NotFound, StorageUnavailable, Corrupt, IdentityMismatch }

// Chooses between the two slots, or says exactly why neither will do.
public static partial class SupabaseSessionStore
{
    public const string StorageUnavailableReason = "credential_storage_unavailable";
    public const string CredentialsMissingReason = "credentials_missing_for_known_account";

    /// <summary>
    /// Readable is false when the vault gave no answer. Present means there was text, even text
    /// that failed to parse, so Present without a Record marks damage.
    /// </summary>
    readonly record struct Slot(bool Readable, bool Present, Record? Record)
    {
        public override string ToString() =>
            $"readable={Readable} present={Present} valid={Record != null}{(Record == null ? "" : $" ({Record})")}";
    }

    /// <summary>
    /// The detail is a code for the failure, and stays empty for Success and NotFound.
    /// </summary>
    public static Result Load(out Record? record, out string detail)
    {
        Step(Session, "Reading both credential slots (primary and backup).");
        Slot primary = ReadSlot(PrimaryVaultKey, "primary"), backup = ReadSlot(BackupVaultKey, "backup");
        Think(Session, $"Slot state: primary {primary}; backup {backup}.");

        Record? newest = Newest(primary.Record, backup.Record);
        (Result result, detail, string? thought) = newest == null ? ExplainAbsence(primary, backup) : CheckAnchor(newest.userId);
        if (thought != null) Think(Session, thought);
        // On a mismatch a valid record was found, yet it is withheld so that no caller can sign in
        // with it.
        record = result == Result.Success ? newest : null;
        if (record != null && !HasAccountAnchor) RememberAccountAnchor(record.userId);
        return result;
    }

    static Slot ReadSlot(string key, string label)
    {
        // The default slot is unreadable, not present and without a record, which keeps a failed
        // read apart from an empty slot.
        if (!SupabaseCredentialVault.TryRead(key, out string json)) return default;
        TryParse(json, label, out Record? record);
        return new Slot(Readable: true, !string.IsNullOrWhiteSpace(json), record);
    }

    static Record? Newest(Record? primary, Record? backup)
    {
        if (primary == null && backup == null) return null;
        // A comparison with a missing primary is false, so the backup is used. Primary 5 against
        // backup 4 gives the primary, and so does a tie.
        bool usePrimary = backup == null || primary?.generation >= backup.generation;
        Decide(Session, $"Using the {(usePrimary ? "primary" : "backup")} credential slot.", (primary, backup) switch
        {
            (_, null) => "Only the primary slot parsed cleanly.",
            (null, _) => "The primary slot is unusable, so the backup written before the last rotation wins.",
            _ => $"Primary generation {primary.generation} vs backup {backup.generation}; the highest "
                + "generation is the most recently rotated credential.",
        });
        return usePrimary ? primary : backup;
    }

    static (Result, string Detail, string? Thought) CheckAnchor(string userId)
    {
        if (!HasAccountAnchor)
            return (Result.Success, "", $"No account anchor was stored yet; adopting {userId} from the credentials as the anchor.");
        if (!IsAnchoredElsewhere(userId)) return (Result.Success, "", null);
        return (Result.IdentityMismatch, $"stored_user_{userId}_does_not_match_anchor_{AccountAnchorUserId}",
            $"The stored credentials belong to user {userId} but this device is anchored to {AccountAnchorUserId}. "
            + "Using them would sign the player into somebody else's account, so they are refused.");
    }

    /// <summary>
    /// The order of the tests matters. An unreadable primary beside an empty backup must end as
    /// StorageUnavailable before the anchor is looked at, or it could pass for a first launch.
    /// </summary>
    static (Result, string Detail, string? Thought) ExplainAbsence(Slot primary, Slot backup)
    {
        if (!primary.Readable && !backup.Readable)
        {
            return (Result.StorageUnavailable, StorageUnavailableReason, "Neither slot could even be read. That is a broken store, not an "
                + "empty one. Treating it as 'no account' would risk creating a duplicate on a device that already has one.");
        }
        if (!primary.Readable || !backup.Readable)
        {
            return (Result.StorageUnavailable, StorageUnavailableReason, "One slot could not be read and the other holds no usable record. "
                + "The unreadable slot may still hold the account, so this is an unavailable store, not an empty or corrupt one.");
        }
        // Both slots were readable from here on, so text without a record can only be damaged.
        if (primary.Present || backup.Present)
        {
            return (Result.Corrupt, "credential_record_corrupt", "Credential data exists in the store but no slot parses. "
                + "Something wrote or truncated it; the account is likely still out there, so this is corruption, not a fresh install.");
        }
        if (!HasAccountAnchor) return (Result.NotFound, "", "Empty slots and no anchor: this really is a first launch on this device.");
        return (Result.Corrupt, CredentialsMissingReason, $"Both slots are empty but the anchor still names user {AccountAnchorUserId}. "
            + "The credentials were wiped without the anchor, so this device owns an account it can no longer prove.");
    }
}
