namespace Vantor.Online;

/// <summary>Secrets by key, kept apart for each server. Nothing here throws, and no value reaches the log.</summary>
public static class SupabaseCredentialVault
{
    const string FileName = "vault_v1.bin";
    const string BackendName = "credential vault";

    static Task<VaultFile>? opening;

    static SupabaseCredentialVault() => GameLoop.Resetting += () => (opening, KeyStore) = (null, null);

    /// <summary>Without one a new vault keeps its key in a file.</summary>
    public static IKeyStore? KeyStore { get; set; }

    public static bool Exists => File.Exists(FilePath);

    static string FilePath => Path.Combine(Folders.Persistent, FileName);

    /// <summary>Fetches the key on another thread, since the system may ask for a password. After a failure it tries anew.</summary>
    /// <param name="replacesLost">The player gives up what can never be read again.</param>
    public static Task Open(bool replacesLost = false)
    {
        if (opening is { IsFaulted: false }) return opening;
        (string path, IKeyStore? store) = (FilePath, KeyStore);
        return opening = Background.Run(() => replacesLost ? VaultFile.OpenOrReplace(path, store) : VaultFile.Open(path, store));
    }

    /// <summary>True when the vault answered; the value is empty when it holds none.</summary>
    public static bool TryRead(string key, out string value)
    {
        string read = "";
        SupabaseLog.Think(SupabaseLog.Vault, $"Reading '{key}' from the {BackendName}.");
        bool answered = IsUnmade(key) || Attempt("Read", key, (vault, name) => read = vault.Read(name));
        if (answered) SupabaseLog.Think(SupabaseLog.Vault, $"Read '{key}': {DescribeValue(read)}.");
        value = read;
        return answered;
    }

    public static bool TryWrite(string key, string value)
    {
        SupabaseLog.Think(SupabaseLog.Vault, $"Writing '{key}' to the {BackendName}: {DescribeValue(value)}.");
        return Attempt("Write", key, (vault, name) => vault.Write(name, value ?? ""));
    }

    public static bool TryDelete(string key)
    {
        SupabaseLog.Step(SupabaseLog.Vault, $"Deleting '{key}' from the {BackendName}.");
        return IsUnmade(key) || Attempt("Delete", key, (vault, name) => vault.Delete(name));
    }

    public static bool CanRoundTrip()
    {
        string key = $"probe_{Guid.NewGuid():N}", value = $"{Guid.NewGuid():N}", found = "";
        SupabaseLog.Think(SupabaseLog.Vault, $"Probing the {BackendName} with a throwaway key: writing a known value, reading it back, "
            + "then deleting it. An account created against a store that cannot do this would be lost on next launch.");
        bool wrote = TryWrite(key, value), read = wrote && TryRead(key, out found), passed = found == value;
        if (passed) SupabaseLog.Ok(SupabaseLog.Vault, "Credential store probe passed.");
        else SupabaseLog.Warn(SupabaseLog.Vault, $"Credential store probe FAILED (wrote={wrote}, read={read}, value matched={passed}).");
        TryDelete(key);
        return passed;
    }

    public static string DescribeValue(string value) =>
        string.IsNullOrEmpty(value) ? "empty" : $"{value.Length} chars, id {SupabaseLog.Fingerprint(value)}";

    // The vault is made when the first secret comes, so a player who stays offline is never asked for a password. If that fails, as on a full
    // disk, the next secret makes it.
    static bool IsUnmade(string key) => !string.IsNullOrEmpty(key) && opening is null or { IsFaulted: true } && !Exists;

    static bool Attempt(string operation, string key, Action<VaultFile, string> work)
    {
        if (string.IsNullOrEmpty(key))
        {
            SupabaseLog.Warn(SupabaseLog.Vault, $"{operation} refused: no key given.");
            return false;
        }
        try
        {
            if (opening == null || IsUnmade(key)) Open();
            work(opening!.GetAwaiter().GetResult(), ServerScope.Key(key));
            return true;
        }
        catch (Exception exception)
        {
            SupabaseLog.Fail(SupabaseLog.Vault, $"Credential vault {operation.ToLowerInvariant()} of '{key}' failed: {exception.Message}");
            return false;
        }
    }
}
