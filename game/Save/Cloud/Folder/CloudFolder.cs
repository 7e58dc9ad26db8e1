using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Vantor.Online;

namespace Vantor.Save;

/// <summary>Which folder serves as the player's cloud, and who the player is there.</summary>
public static class CloudFolder
{
    const string PathKey = "Vantor.CloudFolder", PlayerKey = "Vantor.CloudPlayer", None = "none";
    const string PlayerFile = "player.json", SpareFile = "player-copy.json";

    static (string Folder, string Player)? named;

    /// <summary>Whoever can read this is that player.</summary>
    public sealed record Owner(string id, string secret);

    /// <summary>Empty when the player has chosen none.</summary>
    public static string Path => Preferences.GetString(PathKey, "");

    /// <summary>Known without the folder, which may be away or on a drive that sleeps, and taken along to a new one.</summary>
    public static string PlayerId => Mend(Preferences.GetString(PlayerKey, ""), SaveAccounts.All(SaveCoordinator.RootDirectory));

    /// <summary>Whose the career is that is being played. It is noted there once a folder makes that necessary.</summary>
    public static string Account =>
        SaveCoordinator.Current.Owner is { Length: > 0 } owner ? owner : GooglePlayCloudSaveProvider.AccountOf(PlayerId);

    /// <summary>"--cloud FOLDER|none", remembered. A folder is taken up once the career has been loaded.</summary>
    public static void Choose(Arguments arguments)
    {
        if (arguments.Get<string?>("cloud", null) is not { } folder) return;
        if (folder == None) Forget();
        else if (Path.Length > 0 && System.IO.Path.GetFullPath(folder) == Path) return;
        else
        {
            // An empty folder becomes theirs.
            PlayerWithoutFolder();
            (string player, string? error) = LookInto(folder, PlayerId);
            if (error != null) throw new UsageException($"--cloud {folder}: {error}");
            named = (folder, player);
        }
    }

    /// <summary>The folder that the command line named, once.</summary>
    public static (string Folder, string Player)? TakeNamed()
    {
        var taken = named;
        named = null;
        return taken;
    }

    public static bool TryChoose(string folder, out string? error)
    {
        (string player, error) = LookInto(folder, PlayerId);
        if (error == null) Choose(folder, player);
        return error == null;
    }

    public static void Choose(string folder, string player) => Remember(System.IO.Path.GetFullPath(folder), player);

    /// <summary>The player's last folder, after another's career was played here without it.</summary>
    public static string FormerOf(string player) => Preferences.GetString(FormerKey(player), "");

    /// <summary>
    /// Whose folder it is or becomes, or why it cannot serve. The game goes on meanwhile: a drive may sleep, and a cloud's own program
    /// fetches files only when they are read.
    /// </summary>
    public static Task<(string Player, string? Error)> LookIntoAsync(string folder)
    {
        string expected = PlayerId;
        return Background.Run(() => LookInto(folder, expected));
    }

    /// <summary>It belongs to another career on this computer.</summary>
    public static bool IsAnothers(string? account) =>
        account != Account && SaveAccounts.All(SaveCoordinator.RootDirectory).Contains(account);

    /// <summary>The player stays whoever's career is being played.</summary>
    public static void Forget() =>
        Remember("", KnownPlayers.OfAccount(SaveAccounts.LastPlayed(SaveCoordinator.RootDirectory)) ?? PlayerId);

    /// <summary>
    /// Who plays without a folder. Online they are known as that from the start, and so they are themselves again when a friend with a folder
    /// has played here.
    /// </summary>
    public static Owner? PlayerWithoutFolder()
    {
        if (PlayerId is { Length: > 0 } known) return KnownPlayers.Find(known);
        Owner player = OwnerOf("");
        try
        {
            KnownPlayers.Keep(player);
        }
        catch (Exception exception) when (SaveFiles.IsFileError(exception))
        {
            return null;
        }
        Remember("", player.id);
        return player;
    }

    /// <summary>Whose folder it is, once it tells. An empty one becomes the expected player's. On any thread.</summary>
    public static string? PlayerIn(string folder, string expected)
    {
        if ((ReadOwner(folder) ?? MakeOwner(folder, expected)) is not { } owner) return null;
        string player = owner.id == expected || HeaderDamage.IsGarbled(owner.id, expected)
            ? expected
            : Mend(owner.id, SaveFolder.AccountsIn(folder));
        if (player.Length == 0) return null;
        KnownPlayers.Keep(owner with { id = player });
        return player;
    }

    /// <summary>Proves the player to one game server. No server learns from it what another accepts. On any thread.</summary>
    public static string? ProofFor(string folder, string server) => ProofOf(ReadOwner(folder), server);

    /// <summary>What earlier versions proved the folder's player with: they knew a server by its address.</summary>
    public static string? FormerProof(string address) => Path.Length > 0 ? ProofOf(KnownPlayers.Find(PlayerId), address) : null;

    internal static string? ProofOf(Owner? owner, string server) => owner != null
        ? Convert.ToHexStringLower(HMACSHA256.HashData(Encoding.UTF8.GetBytes(owner.secret), Encoding.UTF8.GetBytes(server)))
        : null;

    static (string Player, string? Error) LookInto(string folder, string expected)
    {
        if (!Directory.Exists(folder)) return ("", "There is no such folder.");
        try
        {
            return PlayerIn(folder, expected) is { } player
                ? (player, null)
                : ("", "The folder is still being copied to this computer. Try again when it is whole.");
        }
        catch (Exception exception) when (SaveFiles.IsFileError(exception))
        {
            return ("", "The game cannot read and write in that folder.");
        }
    }

    static string FormerKey(string player) => $"{PathKey}.{player}";

    static void Remember(string folder, string player)
    {
        if (Path.Length > 0) Preferences.SetString(FormerKey(PlayerId), Path);
        Preferences.SetString(PathKey, folder);
        Preferences.SetString(PlayerKey, player);
        Preferences.Save();
    }

    /// <summary>
    /// A flipped bit would make the player a stranger to every save of theirs, so the saves tell which id it was. Empty when it is none.
    /// </summary>
    static string Mend(string id, IEnumerable<string> accounts)
    {
        HashSet<string> known = [.. accounts];
        string player = known.Count == 0
            ? id
            : OneOff(id).Prepend(id).FirstOrDefault(candidate => known.Contains(GooglePlayCloudSaveProvider.AccountOf(candidate)), id);
        return SaveAccounts.IsAccount(player) ? player : "";
    }

    static IEnumerable<string> OneOff(string id) =>
        from place in Enumerable.Range(0, id.Length)
        from digit in "0123456789abcdef"
        select $"{id[..place]}{digit}{id[(place + 1)..]}";

    /// <summary>No save tells who its player is, so a damaged file without a spare would shut out every new computer.</summary>
    static Owner? ReadOwner(string folder) => ReadOwner(folder, PlayerFile) ?? ReadOwner(folder, SpareFile);

    internal static Owner? ReadOwner(string folder, string file)
    {
        string path = System.IO.Path.Combine(folder, file);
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

    /// <summary>Only for a folder that holds nothing of ours: any other has an owner already, who must not be replaced.</summary>
    static Owner? MakeOwner(string folder, string player)
    {
        string[] ours = [PlayerFile, SpareFile, SavedGameProvider.SlotName];
        if (Array.Exists(ours, name => System.IO.Path.Exists(System.IO.Path.Combine(folder, name)))) return null;
        Owner owner = OwnerOf(player);
        WriteOwner(System.IO.Path.Combine(folder, PlayerFile), owner);
        WriteOwner(System.IO.Path.Combine(folder, SpareFile), owner);
        return owner;
    }

    /// <param name="player">Empty for a new one.</param>
    static Owner OwnerOf(string player) =>
        KnownPlayers.Find(player) ?? new(player.Length > 0 ? player : Guid.NewGuid().ToString("N"), Digest.NewSecret());

    internal static void WriteOwner(string path, Owner owner) =>
        OwnerOnlyFile.Write(path, JsonSerializer.SerializeToUtf8Bytes(owner, SaveJson.Default.Owner));
}
