using Vantor.App;
using Vantor.UI.Popups;

namespace Vantor.Online;

/// <summary>Leads the player to a newer copy of the game. No address from a server is ever opened.</summary>
public static class StoreUpdate
{
    const string PageFile = "download-page.txt";

    public static bool CanOpen => true;

    /// <summary>The HTTPS address in "download-page.txt" beside the program.</summary>
    public static Uri? DownloadPage
    {
        get
        {
            string path = Path.Combine(AppContext.BaseDirectory, PageFile);
            string? text = File.Exists(path) ? File.ReadAllText(path).Trim() : null;
            return WebLinks.IsSet(text) ? new Uri(text) : null;
        }
    }

    /// <summary>There is no store to ask, so the server's word stands.</summary>
    public static void CheckAvailable(Action<bool> done) => MainThread.Post(() => done(true));

    public static void Open()
    {
        if (!TryOpenPage()) PopupService.Instance.ShowMessage("Update", "Fetch a newer copy of Vantor from where you got this one.", "OK");
    }

    static bool TryOpenPage()
    {
        try
        {
            return WebLinks.Open(DownloadPage?.AbsoluteUri);
        }
        catch (IOException exception)
        {
            Log.Warning($"[Update] The download page could not be opened. {exception.Message}");
            return false;
        }
    }
}
