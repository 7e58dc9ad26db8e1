namespace Vantor.Save;

/// <summary>Where each account's save lives: the first owner's in the root folder, every other in a folder of its own.</summary>
public static class SaveAccounts
{
    public const string AccountsFolder = "accounts";
    public const string ActiveFileName = "active_account_v1.txt";
    public const string ClaimedByFileName = "claimed_by_v1.txt";

    const int FingerprintLength = 32;

    /// <summary>Only a fingerprint may become a folder name.</summary>
    public static bool IsAccount(string account) => account is { Length: FingerprintLength } && account.All(char.IsAsciiHexDigitLower);

    public static string DirectoryFor(string root, string account) =>
        !IsAccount(account) || account == RootOwner(root) ? root : Path.Combine(root, AccountsFolder, account);

    public static string RootOwner(string root)
    {
        string owner = OwnerOf(root), claimant = ReadAccountFile(root, ClaimedByFileName);
        if (owner.Length == 0) return claimant;
        if (!HeaderDamage.IsGarbled(owner, claimant)) return owner;

        // One of the two is damaged, and believing it would send the player to an empty folder. A third record decides.
        return claimant == ReadActive(root) || claimant == Peek(root, SaveSchema.PreviousFileName)?.ownerAccount ? claimant : owner;
    }

    public static string OwnerOf(string folder) =>
        (Peek(folder, SaveSchema.MainFileName) ?? Peek(folder, SaveSchema.PreviousFileName))?.ownerAccount ?? "";

    public static bool HasAccountFolderSave(string root, string account)
    {
        if (!IsAccount(account)) return false;
        string folder = Path.Combine(root, AccountsFolder, account);
        return File.Exists(Path.Combine(folder, SaveSchema.MainFileName))
            || File.Exists(Path.Combine(folder, SaveSchema.PreviousFileName));
    }

    public static string ReadActive(string root) => ReadAccountFile(root, ActiveFileName);

    /// <summary>The account that played last. A record that is one character off an account with a save means that account.</summary>
    public static string LastPlayed(string root)
    {
        string active = ReadActive(root);
        if (All(root).Contains(active)) return active;

        string written = System.Text.Encoding.Latin1.GetString(SaveRecovery.TryReadAll(Path.Combine(root, ActiveFileName), out _) ?? []);
        return All(root).FirstOrDefault(account => HeaderDamage.IsGarbled(written, account)) ?? active;
    }

    /// <summary>Every account that has a save on this device.</summary>
    public static IEnumerable<string> All(string root)
    {
        string folder = Path.Combine(root, AccountsFolder);
        IEnumerable<string> accounts = Directory.Exists(folder) ? Directory.GetDirectories(folder).Select(path => Path.GetFileName(path)) : [];
        return accounts.Where(account => HasAccountFolderSave(root, account)).Prepend(RootOwner(root)).Where(IsAccount);
    }

    public static void WriteActive(string root, string account) => WriteAccountFile(root, ActiveFileName, account);

    public static void WriteClaimedBy(string folder, string account) => WriteAccountFile(folder, ClaimedByFileName, account);

    public static string ReadAccountFile(string folder, string fileName)
    {
        byte[]? bytes = SaveRecovery.TryReadAll(Path.Combine(folder, fileName), out _);
        string text = System.Text.Encoding.UTF8.GetString(bytes ?? []).TrimStart('\uFEFF').Trim();
        return IsAccount(text) ? text : "";
    }

    public static void WriteAccountFile(string folder, string fileName, string account)
    {
        if (!IsAccount(account)) return;
        try
        {
            SafeFile.WriteDurably(Path.Combine(folder, fileName), System.Text.Encoding.UTF8.GetBytes(account));
        }
        catch (Exception exception) when (SaveFiles.IsFileError(exception))
        {
            Log.Warning($"[Save] Could not write {fileName}: {exception.Message}");
        }
    }

    static PlayerSaveEnvelope? Peek(string folder, string fileName) => SaveSerializer.PeekEnvelopeFile(Path.Combine(folder, fileName));
}
