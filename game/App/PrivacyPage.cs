using Vantor.UI.Popups;

namespace Vantor.App;

/// <summary>What the game keeps and sends: the page on the web if there is one, and otherwise the game's own words.</summary>
public static class PrivacyPage
{
    public static void Show()
    {
        if (WebLinks.Open(WebLinks.Current.privacy)) return;
        PopupService.Instance.ShowMessage("Privacy policy", Assets.Load<DataAsset>("Legal/Privacy")?.Text.TrimEnd());
    }
}
