/*
 * Keeps the driver's name in the save and checks a typed one before storing it. TrySetDisplayName
 * validates and trims, resets the sync record that is kept outside the save, and hands over to
 * StoreName, which requests the commit and raises Changed.
 */
namespace Vantor.Save;

/// <summary>The driver's name, and the rules that it must keep.</summary>
public static partial class LocalPlayerProfile
{
    public const int MinNameLength = 3;
    public const int MaxNameLength = 16;

    public static event Action? Changed;

    public static PlayerProfileSaveData Profile => SaveCoordinator.Data.profile;
    public static string DisplayName => Profile.displayName ?? "";
    public static bool HasDisplayName => !string.IsNullOrWhiteSpace(DisplayName);

    /// <summary>The bare name until the server has given it a tag.</summary>
    public static string Handle => DriverHandle.Format(DisplayName, Tag);

    public static bool NameLengthOk(string value) => value is { Length: >= MinNameLength and <= MaxNameLength };

    /// <summary>
    /// Null and empty pass here; the length rule is what refuses them.
    /// </summary>
    public static bool NameCharactersOk(string value) => value == null || value.All(c => char.IsAsciiLetterOrDigit(c) || c == '_');

    public static bool NameStartsWithLetter(string value) => value is [var first, ..] && IsLetter(first);

    public static bool IsLetter(char c) => char.IsAsciiLetter(c);

    /// <summary>What is wrong with a name; empty when nothing is.</summary>
    public static string ValidateDisplayName(string value)
    {
        string name = value?.Trim() ?? "";
        if (!NameLengthOk(name)) return "Name must be 3-16 characters.";
        if (!NameCharactersOk(name)) return "Use only letters, numbers, and underscores.";
        return NameStartsWithLetter(name) ? "" : "Start the name with a letter.";
    }

    public static bool TrySetDisplayName(string value, out string error)
    {
        error = ValidateDisplayName(value);
        if (error.Length > 0) return false;
        string name = value.Trim();
        // The same name again keeps its sync state and tag. The comparison is case-sensitive, so
        // "Eru" to "eru" is a change.
        if (name == Profile.displayName) return true;
        // Reset before the name is stored, so listeners to Changed already find it pending and
        // without a tag.
        SetSync(PlayerProfileSyncState.Pending, "", "", "", 0);
        StoreName(name);
        return true;
    }

    /// <summary>
    /// Does not validate: AdoptRemoteName also stores through here, and takes the account's name as
    /// it is.
    /// </summary>
    static void StoreName(string name)
    {
        Profile.displayName = name;
        SaveCoordinator.RequestCommit(SaveReason.Profile);
        Changed.Raise();
    }
}
