using Vantor.Data;
using Vantor.Economy;
using Vantor.Engine.UI;
using Vantor.Localization;
using Vantor.UI.Hud;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

// Trying gauge faces on a live cluster that idles and blips like an engine.
public sealed partial class GarageScreenView
{
    const float BlipEverySeconds = 6f, BlipSeconds = 1.4f, BlipShareOfRedline = 0.78f, FlutterRpm = 60f;

    static readonly Color LockedThemeColor = new(0.62f, 0.69f, 0.78f);

    [Authored(Optional = true)] Node gaugePanel, gaugePreviewSlot, gaugePreviewBacking;
    [Authored(Optional = true)] Text gaugeThemeLabel;
    [Authored(Optional = true)] Button gaugeThemePrevButton, gaugeThemeNextButton;
    [Authored(Optional = true)] Sprite gaugeCardArt;

    GaugeClusterHost gaugeLivePreview;
    GaugeClusterTheme? browsedGaugeTheme;

    GaugeClusterTheme FittedGaugeTheme => GaugeFaceInventory.ThemeOf(InventoryOwnedCar);
    GaugeClusterTheme ShownGaugeTheme => browsedGaugeTheme ?? FittedGaugeTheme;

    public void SelectGaugeColor(PaintColor color)
    {
        GaugeClusterSettings.CustomColor = color.Color;
        BrowseGaugeTheme(GaugeClusterTheme.Custom);
    }

    void BindGaugePreview()
    {
        gaugeLivePreview = gaugePreviewSlot?.GetOrAdd<GaugeClusterHost>();
        gaugeLivePreview?.SetAnchorToSafeArea(false);
    }

    void ShowGaugePreview(GarageView view)
    {
        gaugePanel?.Active = view == GarageView.GaugeThemes;
        gaugePreviewBacking?.Active = IsGaugeView(view);
        SetShown(gaugeLivePreview, IsGaugeView(view));
        if (IsGaugeView(view)) ApplyGaugePreview();
    }

    // By itself a cluster wears the face of the car that races, which need not be the one in the bay.
    void ApplyGaugePreview()
    {
        gaugeLivePreview?.ApplyPreferences();
        gaugeLivePreview?.SetPreview(ShownGaugeTheme);
    }

    void TickGaugePreview()
    {
        if (gaugeLivePreview is not { Node.IsActiveInTree: true }) return;
        float now = Time.UnscaledNow, phase = now % BlipEverySeconds, idle = Stage.PreviewIdleRpm, redline = Stage.PreviewRedlineRpm;
        float sweep = phase < BlipSeconds ? MathF.Sin(phase / BlipSeconds * MathF.PI) : 0f;
        float flutter = (MathF.Sin(9f * now) + 0.5f * MathF.Sin(23f * now)) * FlutterRpm;
        float rpm = idle + (BlipShareOfRedline * redline - idle) * sweep * sweep + flutter;
        gaugeLivePreview.UpdateReplayTelemetry(0f, rpm, redline, 0, 0f, 0f, 0f, Math.Clamp(Time.UnscaledFrame, 0.001f, 0.1f));
    }

    void BrowseGaugeTheme(GaugeClusterTheme theme)
    {
        GaugeClusterSettings.PreviewTheme = browsedGaugeTheme = theme == FittedGaugeTheme ? null : theme;
        RefreshGaugePanel();
    }

    void CycleGaugeThemeBack() => CycleGaugeTheme(-1);
    void CycleGaugeThemeForward() => CycleGaugeTheme(1);

    void CycleGaugeTheme(int direction)
    {
        GaugeClusterTheme[] order = GaugeClusterSettings.CycleOrder;
        int next = (order.Length + Math.Max(0, Array.IndexOf(order, ShownGaugeTheme)) + direction) % order.Length;
        BrowseGaugeTheme(order[next]);
        partGrid?.Select(next);
    }

    void EndGaugeTryOn()
    {
        browsedGaugeTheme = null;
        if (GaugeClusterSettings.PreviewTheme != null) GaugeClusterSettings.PreviewTheme = null;
    }

    void RefreshGaugePanel()
    {
        GaugeClusterTheme theme = ShownGaugeTheme;
        int level = ContentLocks.RequiredLevelForGaugeTheme(theme);
        var values = new { name = GaugeClusterSettings.ThemeName(theme), @lock = ContentLocks.Label(level) };
        bool open = ContentLocks.IsUnlocked(level);
        SetText(gaugeThemeLabel, open ? values.name : LocalizationService.Format(LocKey.UiGarageGaugeLockedName, "{name}  {lock}", values));
        gaugeThemeLabel?.Color = open ? GaugeClusterSettings.ThemeColor(theme) : LockedThemeColor;
        RefreshPartCards();
        ApplyGaugePreview();
    }

    void BindGaugeThemeCard(PartGridCard card, GaugeClusterTheme theme)
    {
        int level = ContentLocks.RequiredLevelForGaugeTheme(theme);
        bool picked = theme == browsedGaugeTheme;
        var state = !picked && theme == FittedGaugeTheme ? PartGridCard.State.OnCar
            : theme == GaugeClusterTheme.Stock || GaugeFaceInventory.FirstLoose(theme) != null ? PartGridCard.State.Owned
            : ContentLocks.IsUnlocked(level) ? PartGridCard.State.Price
            : PartGridCard.State.Locked;
        card.SetAccent(gaugeCardArt, GaugeClusterSettings.ThemeColor(theme));
        card.SetPart(state, PriceOrLevel(GaugeFaceInventory.Price(theme), level), picked, copies: 0);
    }
}
