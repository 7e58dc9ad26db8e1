using PlatformBinding = Vantor.Online.SupabaseBootstrap.PlatformBindRecord;

namespace Vantor.Online;

/// <summary>
/// Keeps apart what each career on this computer has online: its login, the proofs of its player, and the marks of what was sent. One career
/// has the plain names, which in earlier versions all of them shared.
/// </summary>
static class CareerScope
{
    const string PlainCareerKey = "Vantor.Supabase.PlainCareer";

    /// <summary>By its folder, since a shared folder may give its player another name.</summary>
    static string Career => Path.GetFileName(SaveCoordinator.Current.Directory);

    /// <summary>
    /// A shared login stays with whoever last proved to the server who they are, or else with the computer's first player. If it was deleted,
    /// whoever played last did that.
    /// </summary>
    static string PlainCareer
    {
        get
        {
            string key = ServerScope.Key(PlainCareerKey);
            if (Preferences.GetString(key) is { Length: > 0 } noted) return noted;
            string binding = Preferences.GetString(ServerScope.Key(SupabaseBootstrap.PlatformBindKey),
                Preferences.GetString(ServerScope.Key(SupabaseBootstrap.FormerPlatformBindKey)));
            string? player = WireJson.ReadOrDefault<PlatformBinding>(binding)?.fingerprint;
            string root = SaveCoordinator.RootDirectory;
            string folder = SaveAccounts.All(root).Contains(player) ? SaveAccounts.DirectoryFor(root, player!)
                : Preferences.Has(ServerScope.Key(SupabaseSessionStore.SignedOutKey)) ? SaveCoordinator.Current.Directory
                : root;
            Preferences.SetString(key, Path.GetFileName(folder));
            return Path.GetFileName(folder);
        }
    }

    /// <summary>A key of the preferences, for this server and the career that is played.</summary>
    public static string Key(string key) => ServerScope.Key(VaultKey(key));

    /// <summary>The vault itself tells servers apart.</summary>
    public static string VaultKey(string key) => Career == PlainCareer ? key : $"{key}#{Career}";
}
