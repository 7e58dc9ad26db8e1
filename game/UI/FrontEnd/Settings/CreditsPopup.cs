/*
 * Loads the credits as a template and shows them in a popup with a single button to close it. The
 * rows inside bind themselves when they are created, each to its own authored address.
 */
using Vantor.App;
using Vantor.UI.Framework;
using Vantor.UI.Popups;

namespace Vantor.UI.FrontEnd;

/// <summary>Who made the game, and on what it stands.</summary>
public static class CreditsPopup
{
    const string ContentPath = "UI/Menu/Popups/CreditsContent";

    public static void Show()
    {
        // Without the template no popup opens, and only the log tells why.
        if (Assets.Load<Template>(ContentPath) is not { } content)
        {
            Log.Error($"Credits content is missing at {ContentPath}.");
            return;
        }
        PopupService.Instance.Show(new PopupRequest(
            LocalizationService.Get("ui.credits.title", "CREDITS"), "",
            [new(LocalizationService.Get("ui.credits.close", "CLOSE"), style: PopupButtonStyle.Cancel)], contentPrefab: content));
    }
}

public sealed class CreditsContent : PopupContentView
{
    public override bool SupportsInput => false;
}

/// <summary>A line of the credits. With an address, it opens that page.</summary>
public sealed class CreditsLinkRow : Component
{
    [Authored] Button button;
    [Authored] Node chevron;
    [Authored] string url = "";

    protected override void OnCreate()
    {
        // A row without an address stays as plain text: its button is off and it has no chevron to
        // promise a page.
        button.Interactable = chevron.Active = WebLinks.IsSet(url);
        ScreenBehaviour.BindButton(button, () => WebLinks.Open(url));
    }
}
