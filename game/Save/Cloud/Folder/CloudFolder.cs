using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Vantor.Online;

namespace Vantor.Save;

/// <summary>Which folder serves as the player's cloud, and who the player is there.</summary>
public static class CloudFolder
{
    const string PathKey = "Vantor.CloudFolder", PlayerKey = "Vantor.CloudPlayer", PlayerFile = "player.json", None = "none";

    /// <summary>Whoever can read this is that player.</summary>
    internal sealed record Owner(string id, string secret);

    /// <summary>Empty when the player has chosen none.</summary>
    public static string Path => Preferences.GetString(PathKey, "");

    /// <summary>Known even while the folder is away, and taken along to a new one.</summary>
    public static string PlayerId => ReadOwner(Path)?.id ?? Preferences.GetString(PlayerKey, "");

    /// <summary>"--cloud FOLDER|none", remembered.</summary>
    public static void Choose(Arguments arguments)
    {
        if (arguments.Get<string>("cloud", null) is not { } folder) return;
        if (folder == None) Forget();
        else if (!TryChoose(folder, out string error)) throw new UsageException($"--cloud {folder}: {error}");
    }

    public static bool TryChoose(string folder, out string error)
    {
        if (!Directory.Exists(folder)) return Refusal.Of("There is no such folder.", out error);
        folder = System.IO.Path.GetFullPath(folder);
        if (ReadOwner(folder) == null && !TryMakeOwner(folder, out error)) return false;
        Remember(folder, ReadOwner(folder).id);
        error = null;
        return true;
    }

    public static void Forget() => Remember("", PlayerId);

    /// <summary>Proves the player to one game server. No server learns from it what another accepts.</summary>
    public static string ProofFor(string server) => ReadOwner(Path) is { } owner
        ? Convert.ToHexStringLower(HMACSHA256.HashData(Encoding.UTF8.GetBytes(owner.secret), Encoding.UTF8.GetBytes(server)))
        : null;

    static void Remember(string folder, string player)
    {
        Preferences.SetString(PathKey, folder);
        Preferences.SetString(PlayerKey, player);
        Preferences.Save();
    }

    static Owner ReadOwner(string folder)
    {
        string path = System.IO.Path.Combine(folder, PlayerFile);
        try
        {
            return File.Exists(path) && JsonSerializer.Deserialize(File.ReadAllBytes(path), SaveJson.Default.Owner) is
            { id.Length: > 0, secret.Length: > 0 } owner ? owner : null;
        }
        catch (Exception exception) when (SaveFiles.IsFileError(exception) || exception is JsonException)
        {
            return null;
        }
    }

    /// <summary>A folder that holds anything of ours has an owner already, who must not be replaced.</summary>
    static bool TryMakeOwner(string folder, out string error)
    {
        string path = System.IO.Path.Combine(folder, PlayerFile);
        if (File.Exists(path) || Directory.Exists(System.IO.Path.Combine(folder, SavedGameProvider.SlotName)))
            return Refusal.Of("The folder is still being copied to this computer. Try again when it is whole.", out error);
        try
        {
            string player = PlayerId is { Length: > 0 } known ? known : Guid.NewGuid().ToString("N");
            SaveFiles.WriteDurable(
                path + ".tmp", JsonSerializer.SerializeToUtf8Bytes(new Owner(player, Digest.NewSecret()), SaveJson.Default.Owner));
            File.Move(path + ".tmp", path);
            error = null;
            return true;
        }
        catch (Exception exception) when (SaveFiles.IsFileError(exception))
        {
            return Refusal.Of("The folder cannot be written to.", out error);
        }
    }
}
