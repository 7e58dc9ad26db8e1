using System.Text;

namespace Vantor.Online;

/// <summary>Lets an invite outlast the installation: whoever hands the game out may put the link in "referrer.txt" beside it.</summary>
public static class InstallReferrer
{
    public const string DoneKey = "Vantor.InstallReferrer.Read";

    public static void ReadOnce(Action<string> onLink, string? folder = null)
    {
        if (Preferences.GetInt(DoneKey) == 1) return;
        byte[]? referrer = OnlineFiles.Read(Path.Combine(folder ?? AppContext.BaseDirectory, "referrer.txt"),
            error => Log.Warning($"[InstallReferrer] Read failed: {error}"));
        Preferences.SetInt(DoneKey, 1);
        if (referrer == null) return;
        Preferences.Save();
        if (ExtractLink(Encoding.UTF8.GetString(referrer)) is { } link) onLink(link);
    }

    /// <summary>The invite's path and query.</summary>
    public static string? ExtractLink(string referrer)
    {
        if (InviteLinks.Decode(referrer ?? "") is not { } text) return null;
        int start = text.IndexOf("friend?", StringComparison.OrdinalIgnoreCase);
        if (start < 0) start = text.IndexOf("lobby?", StringComparison.OrdinalIgnoreCase);
        return start < 0 ? null : text[start..];
    }
}
