namespace Vantor.Online;

/// <summary>Sharing on a desktop is copying.</summary>
public static class ShareSheet
{
    /// <summary>Always false, since no chooser opens: the caller then says that the link was copied.</summary>
    public static bool Share(string text, string title)
    {
        if (!string.IsNullOrEmpty(text)) Window.Clipboard = text;
        return false;
    }
}
