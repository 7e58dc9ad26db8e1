/*
 * Decides which parts of the shared frame are in view, and slides them when that set changes. A
 * screen switch brings the new screen's whole set through ShowChromeOf, while the current screen
 * can toggle single parts. Both go through SetSharedChrome, which keeps the last request and lets
 * one slide run at a time.
 */
using Vantor.UI.Widgets;

namespace Vantor.UI.Framework;

public sealed partial class MenuUIManager
{
    const string ChromeFolder = ScreenPrefabs.ResourceFolder + "Shared/";

    [Authored] float sharedChromeSlideDuration = 0.28f;
    [Authored] Curve sharedChromeSlideCurve = Curve.EaseInOut(0f, 0f, 1f, 1f);

    ChromePart[] chromeParts = [];
    PlayerPanel? sharedPlayerPanel;
    SharedMenuChrome requestedSharedChrome;
    Routine sharedChromeTransition;

    public void SetSharedChrome(SharedMenuChrome chrome, bool immediate)
    {
        // A repeated request is dropped only when no slide is running; during one it starts the
        // slide afresh, or lands it at once if immediate.
        if (chrome == requestedSharedChrome && sharedChromeTransition is not { IsDone: false }) return;
        requestedSharedChrome = chrome;
        // Left running, the old slide would go on moving the parts and end by applying its own
        // outdated set.
        StopRoutine(sharedChromeTransition);
        if (immediate || sharedChromeSlideDuration <= 0f) ApplyChrome(chrome);
        else sharedChromeTransition = StartRoutine(SlideChrome(chrome));
    }

    public void SetCurrentScreenRailingVisible(ScreenController owner, bool visible) =>
        SetChromePart(owner, SharedMenuChrome.Railing, visible);

    public void SetCurrentScreenCurrencyBarVisible(ScreenController owner, bool visible) =>
        SetChromePart(owner, SharedMenuChrome.CurrencyBar, visible);

    void SetChromePart(ScreenController owner, SharedMenuChrome part, bool shown)
    {
        // A screen that is no longer current cannot change the frame of its successor.
        if (owner == null || owner.GetType() != CurrentScreen) return;
        // Works from the requested set, not from what is in view, so two toggles during one slide
        // add up.
        SetSharedChrome(shown ? requestedSharedChrome | part : requestedSharedChrome & ~part, immediate: false);
    }

    void BuildSharedChrome()
    {
        Node? railing = AddChrome("SharedRailing", children: 2, "top and bottom rails");
        Node? player = AddChrome("PlayerPanel", children: 1, "panel child");
        Node? currency = AddChrome("CurrencyBar", children: 1, "chip child");
        sharedPlayerPanel = player?.Get<PlayerPanel>();

        // The rails darken the screen's edges, and the back plaque and act slab stand on them.
        railing?.SiblingIndex = 0;
        chromeParts =
        [
            new(SharedMenuChrome.Railing, railing), new(SharedMenuChrome.PlayerPanel, player), new(SharedMenuChrome.CurrencyBar, currency),
        ];
        // Comes after the parts are constructed, since they record their shown positions there and
        // this moves them away.
        ApplyChrome(SharedMenuChrome.None);
    }

    Node? AddChrome(string name, int children, string what)
    {
        Node? root = AddLayer<UiRect>(ChromeFolder + name, nativeCanvas.Node)?.Node;
        // A null root compares as false here, so a missing template is reported by AddLayer alone.
        if (root?.ChildCount < children) Log.Error($"[MenuUIManager] {name} must keep its authored {what}.");
        return root;
    }

    void ShowChromeOf(ScreenController screen, bool immediate)
    {
        bool hasPanel = screen.SharedChrome.HasFlag(SharedMenuChrome.PlayerPanel);
        sharedPlayerPanel?.SetContent(hasPanel ? screen.SharedPlayerPanelContent : PlayerPanelContent.None);
        SetSharedChrome(screen.SharedChrome, immediate);
    }

    void ApplyChrome(SharedMenuChrome chrome)
    {
        foreach (ChromePart part in chromeParts) part.Apply(chrome);
    }

    IEnumerator SlideChrome(SharedMenuChrome chrome)
    {
        foreach (ChromePart part in chromeParts) part.BeginSlide(chrome);
        yield return MenuMotion.Over(sharedChromeSlideDuration, t =>
        {
            foreach (ChromePart part in chromeParts) part.Sample(MenuMotion.Ease(sharedChromeSlideCurve, t));
        });
        // Sampling never switches a root off; this does it for the parts that have left.
        ApplyChrome(chrome);
    }
}
