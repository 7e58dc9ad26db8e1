/*
 * Runs the gauge cluster preview and the trying, buying and fitting of gauge faces.
 * BindGaugePreview must come first, since it sets the garage and the preview host that the rest
 * reads. Browsing sets browsedGaugeTheme, and from it GaugeCheckoutFor picks the one way to get
 * that face, which decides both the bill and what PayGaugeFace does. CompleteGaugeFace carries it
 * out, ends the try-on if it worked, and refreshes the label, cards and cluster.
 */
using Vantor.Audio;
using Vantor.UI.Framework;
using Vantor.UI.Hud;
using Vantor.UI.Popups;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

/// <summary>
/// The live gauge cluster above the gauge views, which idles and blips like the car's engine, and the faces that are tried on it and paid for.
/// </summary>
public sealed class GarageGaugePage : ScreenBehaviour
{
    /// <summary>
    /// With a redline of 8000 a blip peaks at 6240 before the flutter, which adds at most 90 either
    /// way, one and a half times FlutterRpm.
    /// </summary>
    const float BlipEverySeconds = 6f, BlipSeconds = 1.4f, BlipShareOfRedline = 0.78f, FlutterRpm = 60f;

    static readonly Color LockedThemeColor = new(0.62f, 0.69f, 0.78f);

    [Authored] Node gaugePanel, gaugePreviewSlot, gaugePreviewBacking;
    [Authored] Text gaugeThemeLabel;
    [Authored] Button gaugeThemePrevButton, gaugeThemeNextButton;
    [Authored] Sprite gaugeCardArt;
    [Authored] VerticalCardGrid partGrid;

    GarageScreenView garage;
    GaugeClusterHost gaugeLivePreview;
    /// <summary>
    /// Null while nothing is tried on; BrowseGaugeTheme never puts the fitted theme here.
    /// </summary>
    GaugeClusterTheme? browsedGaugeTheme;

    enum GaugeCheckout { None, BackToStock, FitFromCrate, Buy, SkipLevel }

    public GaugeClusterTheme FittedGaugeTheme => GaugeFaceInventory.ThemeOf(garage.InventoryOwnedCar);
    public GaugeClusterTheme ShownGaugeTheme => browsedGaugeTheme ?? FittedGaugeTheme;
    public Sprite CardArt => gaugeCardArt;

    /// <summary>Null while the car wears the face that is shown.</summary>
    public GarageBill? GaugeBill => GaugeCheckoutFor(ShownGaugeTheme) switch
    {
        GaugeCheckout.None => null,
        GaugeCheckout.SkipLevel => GarageBill.Skip(GaugeFaceInventory.Price(ShownGaugeTheme)),
        GaugeCheckout.FitFromCrate => GarageBill.Word(GarageScreenView.Text(LocKey.UiGarageGaugeFit, "FIT")),
        GaugeCheckout.BackToStock => GarageBill.Word(GarageScreenView.Text(LocKey.UiGarageGaugeFree, "FREE")),
        _ => GarageBill.Silver(GaugeFaceInventory.Price(ShownGaugeTheme), CurrencyFlow.GaugeFace, CouponCategory.GaugeFace),
    };

    public void BindGaugePreview(GarageScreenView owner)
    {
        garage = owner;
        gaugeLivePreview = gaugePreviewSlot.GetOrAdd<GaugeClusterHost>();
        gaugeLivePreview.SetAnchorToSafeArea(false);
        BindButton(gaugeThemePrevButton, CycleGaugeThemeBack);
        BindButton(gaugeThemeNextButton, CycleGaugeThemeForward);
    }

    public void SelectGaugeColor(PaintColor color)
    {
        // Stored before browsing, because the refresh that follows paints with the custom colour.
        GaugeClusterSettings.CustomColor = color.Color;
        BrowseGaugeTheme(GaugeClusterTheme.Custom);
    }

    public void ShowGaugePreview(GarageView view)
    {
        // The preview stays up in all gauge views, but the panel with the theme's name and arrows
        // only in the themes view.
        bool shown = GarageScreenView.IsGaugeView(view);
        SetShown(gaugePanel.Rect(), view == GarageView.GaugeThemes);
        SetShown(gaugePreviewBacking.Rect(), shown);
        SetShown(gaugeLivePreview, shown);
        if (shown) ApplyGaugePreview();
    }

    public void TickGaugePreview()
    {
        if (!gaugeLivePreview.Node.IsActiveInTree) return;
        // Unscaled time keeps the needle moving when game time is slowed or stopped.
        float now = Time.UnscaledNow, phase = now % BlipEverySeconds, idle = garage.Stage.PreviewIdleRpm, redline = garage.Stage.PreviewRedlineRpm;
        // Half a sine wave: 0 at the start of the blip, 1 after 0.7 seconds and 0 again at 1.4,
        // then still until the next one.
        float sweep = phase < BlipSeconds ? MathF.Sin(phase / BlipSeconds * MathF.PI) : 0f;
        float flutter = (MathF.Sin(9f * now) + 0.5f * MathF.Sin(23f * now)) * FlutterRpm;
        // Squaring the sweep eases the needle in and out. At 0.35 seconds the sine is about 0.71
        // and its square 0.5, so an idle of 900 and a peak of 6240 give 3570.
        float rpm = idle + (BlipShareOfRedline * redline - idle) * sweep * sweep + flutter;
        // The frame time is held between 1 and 100 milliseconds, so a long hitch does not reach
        // the cluster as one huge step.
        gaugeLivePreview.UpdateReplayTelemetry(0f, rpm, redline, 0, 0f, 0f, 0f, Math.Clamp(Time.UnscaledFrame, 0.001f, 0.1f));
    }

    public void BrowseGaugeTheme(GaugeClusterTheme theme)
    {
        // Going back to the fitted face ends the try-on, which also takes the bill away.
        GaugeClusterSettings.PreviewTheme = browsedGaugeTheme = theme == FittedGaugeTheme ? null : theme;
        RefreshGaugePanel();
    }

    public void EndGaugeTryOn()
    {
        browsedGaugeTheme = null;
        // Writes the shared setting only when there is a preview to clear.
        if (GaugeClusterSettings.PreviewTheme != null) GaugeClusterSettings.PreviewTheme = null;
    }

    public void RefreshGaugePanel()
    {
        GaugeClusterTheme theme = ShownGaugeTheme;
        int level = ContentLocks.RequiredLevelForGaugeTheme(theme);
        var values = new { name = GaugeClusterSettings.ThemeName(theme), @lock = ContentLocks.Label(level) };
        bool open = ContentLocks.IsUnlocked(level);
        SetText(gaugeThemeLabel, open ? values.name : LocalizationService.Format(LocKey.UiGarageGaugeLockedName, "{name}  {lock}", values));
        gaugeThemeLabel.Color = open ? GaugeClusterSettings.ThemeColor(theme) : LockedThemeColor;
        garage.RefreshPartCards();
        ApplyGaugePreview();
    }

    public void BindGaugeThemeCard(PartGridCard card, GaugeClusterTheme theme)
    {
        int level = ContentLocks.RequiredLevelForGaugeTheme(theme);
        // A face being tried on shows as picked and keeps the state that tells how to get it.
        // Stock and loose faces count as owned before the level is looked at.
        bool picked = theme == browsedGaugeTheme;
        var state = !picked && theme == FittedGaugeTheme ? PartGridCard.State.OnCar
            : theme == GaugeClusterTheme.Stock || GaugeFaceInventory.FirstLoose(theme) != null ? PartGridCard.State.Owned
            : ContentLocks.IsUnlocked(level) ? PartGridCard.State.Price
            : PartGridCard.State.Locked;
        card.SetAccent(gaugeCardArt, GaugeClusterSettings.ThemeColor(theme));
        card.SetPart(state, GarageScreenView.PriceOrLevel(GaugeFaceInventory.Price(theme), level), picked, copies: 0);
    }

    public void PayGaugeFace()
    {
        var (car, theme) = (garage.InventoryOwnedCar, ShownGaugeTheme);
        // Only a purchase in Silver goes through the popup. Fitting, returning to stock and
        // skipping the level with Gold are completed at once.
        if (GaugeCheckoutFor(theme) != GaugeCheckout.Buy)
        {
            CompleteGaugeFace(0, 0);
            return;
        }
        // The offer holds only while the same car is edited, the same face is shown and it still
        // has to be bought; the price is asked for again through a callback.
        PurchasePopup.Show(new PurchaseOffer(
            "Gauge Face", GaugeClusterSettings.ThemeName(theme), GaugeFaceInventory.Price(theme), () => CompleteGaugeFace(0, 0),
            PurchaseCurrency.Silver, icon: gaugeCardArt, couponEligibility: CouponEligibility.For(CouponCategory.GaugeFace),
            currentPrice: () => GaugeFaceInventory.Price(theme),
            revalidate: () => garage.IsEditing(car) && ShownGaugeTheme == theme && GaugeCheckoutFor(theme) == GaugeCheckout.Buy,
            coverFlow: CurrencyFlow.GaugeFace, confirmedWithCover: CompleteGaugeFace)
        {
            IconTint = GaugeClusterSettings.ThemeColor(theme),
        });
    }

    /// <summary>
    /// The order matters: a loose face can be fitted even below its level, and the level is looked
    /// at only for a face that must be paid for.
    /// </summary>
    GaugeCheckout GaugeCheckoutFor(GaugeClusterTheme theme)
    {
        if (garage.InventoryOwnedCar == null || browsedGaugeTheme == null) return GaugeCheckout.None;
        if (theme == GaugeClusterTheme.Stock) return GaugeCheckout.BackToStock;
        if (GaugeFaceInventory.FirstLoose(theme) != null) return GaugeCheckout.FitFromCrate;
        return ContentLocks.IsUnlocked(ContentLocks.RequiredLevelForGaugeTheme(theme)) ? GaugeCheckout.Buy : GaugeCheckout.SkipLevel;
    }

    // By itself a cluster wears the face of the car that races, which need not be the one in the bay.
    void ApplyGaugePreview()
    {
        // Preferences go first, so that the shown face is applied over them.
        gaugeLivePreview.ApplyPreferences();
        gaugeLivePreview.Current?.ApplyStyle(ShownGaugeTheme, GaugeClusterSettings.Brightness);
    }

    void CycleGaugeThemeBack() => CycleGaugeTheme(-1);
    void CycleGaugeThemeForward() => CycleGaugeTheme(1);

    void CycleGaugeTheme(int direction)
    {
        GaugeClusterTheme[] order = GaugeClusterSettings.CycleOrder;
        // Adding the length keeps the sum from going negative: with 5 themes, a step back from 0
        // gives (5 + 0 - 1) % 5 = 4. A theme missing from the order counts as 0.
        int next = (order.Length + Math.Max(0, Array.IndexOf(order, ShownGaugeTheme)) + direction) % order.Length;
        BrowseGaugeTheme(order[next]);
        // The grid must list the themes in the cycle order for this to mark the right card.
        partGrid.Select(next);
    }

    void CompleteGaugeFace(int coupons, int approvedGold)
    {
        var (car, theme) = (garage.InventoryOwnedCar, ShownGaugeTheme);
        // Worked out anew and kept, since fitting the face changes the answer and the sound below
        // still needs the old one.
        GaugeCheckout checkout = GaugeCheckoutFor(theme);
        if (checkout == GaugeCheckout.None) return;
        // Getting the face and fitting it share one transaction, which succeeds only if both do.
        bool done = SaveCoordinator.Transact(SaveReason.PartPurchase, () => checkout == GaugeCheckout.BackToStock
            ? GaugeFaceInventory.RemoveFrom(car)
            : ObtainFace() is { } face && GaugeFaceInventory.Fit(face, car));
        // Comes before the refresh, so the panel then shows the fitted face. After a failure the
        // try-on goes on.
        if (done) EndGaugeTryOn();
        UIAudio.Play(!done ? UICue.Denied : checkout is GaugeCheckout.Buy or GaugeCheckout.SkipLevel ? UICue.Purchase : UICue.Equip);
        RefreshGaugePanel();

        // The last case is the level skip, where the face is granted only once the Gold is spent.
        // Null means nothing was obtained, and nothing is fitted.
        OwnedItemData? ObtainFace() => checkout switch
        {
            GaugeCheckout.FitFromCrate => GaugeFaceInventory.FirstLoose(theme),
            GaugeCheckout.Buy => GaugeFaceInventory.Buy(theme, coupons, approvedGold),
            _ => ClubEconomy.TrySpendGold(ContentLocks.SkipGold(GaugeFaceInventory.Price(theme)), CurrencyFlow.LevelSkip, "gauge " + theme)
                ? GaugeFaceInventory.Grant(theme, ItemAcquisitionSource.Store)
                : null,
        };
    }
}
