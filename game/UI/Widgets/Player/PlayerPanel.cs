/*
 * Shows the local player's name, level and car, and opens a small menu when tapped. Refresh draws
 * these, and compares car, name and XP with what it last applied. Events call it with force;
 * OnFrame polls it four times a second without, for changes that raise none of them, such as that
 * of SelectionState's car. OnEnable and OnDisable must stay in balance, as they take and give up
 * the subscriptions, the button's binding and the portrait's leases.
 */
using Vantor.Car.Preview;
using Vantor.Rendering;
using Vantor.UI.Framework;
using Vantor.UI.Popups;

namespace Vantor.UI.Widgets;

/// <summary>The player's card in the menus' frame: name, level and car. A tap on it offers the garage and the profile.</summary>
public sealed partial class PlayerPanel : Component
{
    const float PollInterval = 0.25f;

    [Authored] CarSource carSource;
    [Authored] string fallbackPlayerName = "-", noCarLabel = "NO CAR SELECTED";
    [Authored(Optional = true)] Text playerNameLabel, carNameLabel;
    [Authored(Optional = true)] Image portrait;
    [Authored(Optional = true)] PlayerPortraitGradient portraitGradient;
    [Authored(Optional = true)] LevelGauge levelGauge;
    [Authored(Optional = true)] Button panelButton;
    [Authored(Optional = true)] Sprite garageIcon, profileIcon;
    [Authored(Optional = true)] Y2KHologramSource garageIconHologram, profileIconHologram;

    // The panel is small: of a larger picture whole pixels would be passed over, and the car would come out grainy.
    const int PortraitPixels = 192;

    /// <summary>
    /// Static, so one menu is shared by all panels, and opening it from one closes another's.
    /// </summary>
    static PopupHandle playerMenu;

    /// <summary>
    /// The leases on the picture that the portrait shows; ShowPortrait releases them before it
    /// binds anew.
    /// </summary>
    readonly List<CarPreviewHandle> portraitHandles = [];
    (CarDefinition? Car, string Name, int Xp)? applied;
    float pollTimer;

    public enum CarSource { Auto, GarageSelection, StoryActiveCar }

    public void SetCarSource(CarSource source)
    {
        carSource = source;
        Refresh(force: true);
    }

    public string ResolvePlayerName() => LocalPlayerProfile.HasDisplayName ? LocalPlayerProfile.DisplayName : fallbackPlayerName;

    /// <summary>
    /// Auto takes the inventory's active car once the inventory holds any, and the garage's
    /// selection until then.
    /// </summary>
    public CarDefinition? ResolveCar() => carSource == CarSource.StoryActiveCar || (carSource == CarSource.Auto && CarInventory.Count > 0)
        ? CarInventory.ActiveCarDefinition
        : SelectionState.SelectedCar;

    public void Refresh(bool force)
    {
        (CarDefinition? car, string name, int xp) = (ResolveCar(), ResolvePlayerName(), StoryEconomy.Xp);
        // The tuple does not hold the car's setup, so a new paint on the same car gets past here
        // just with force.
        if (!force && applied == (car, name, xp)) return;
        applied = (car, name, xp);
        if (playerNameLabel != null) UserTextFont.Apply(playerNameLabel, name);
        PlayerProgression.Progress progress = PlayerProgression.Evaluate(xp);
        levelGauge?.Set(progress.Level, progress.Normalized);
        carNameLabel?.Value = car?.DisplayName.ToUpperInvariant() ?? noCarLabel;
        ShowPortrait(car);
        portraitGradient?.SetCar(car);
    }

    protected override void OnEnable()
    {
        SnapSections();
        LocalPlayerProfile.Changed += RefreshNow;
        CarInventory.Changed += RefreshNow;
        StoryEconomy.Changed += RefreshNow;
        LocalizationService.Changed += RefreshNow;
        RankedContext.Changed += ApplyRankedEloWant;
        ScreenBehaviour.BindButton(panelButton, ShowPlayerMenu);
        RefreshNow();
    }

    protected override void OnDisable()
    {
        // Gives up the picture's lease while hidden. What was applied is still remembered, so
        // OnEnable has to force the refresh that brings the portrait back.
        ShowPortrait(null);
        LocalPlayerProfile.Changed -= RefreshNow;
        CarInventory.Changed -= RefreshNow;
        StoryEconomy.Changed -= RefreshNow;
        LocalizationService.Changed -= RefreshNow;
        RankedContext.Changed -= ApplyRankedEloWant;
        ScreenBehaviour.UnbindButton(panelButton, ShowPlayerMenu);
    }

    protected override void OnFrame()
    {
        TickSections();
        // The timer starts at 0, so the first frame polls.
        if ((pollTimer -= Time.UnscaledFrame) > 0f) return;
        pollTimer = PollInterval;
        Refresh(force: false);
    }

    void RefreshNow() => Refresh(force: true);

    void ShowPortrait(CarDefinition? car)
    {
        CarPreviewCards.ReleaseAll(portraitHandles);
        // Comes after the release, so that handles are let go even without an image.
        if (portrait == null) return;
        CarPreviewCards.Clear(portrait);
        if (car == null) return;
        CarPreviewCards.BindImage(portrait, CarPreviewRequest.ForLocalSetup(car).WithDetail(PortraitPixels), portraitHandles, cropToCar: true);
    }

    void ShowPlayerMenu()
    {
        // Without a popup service the tap does nothing.
        if (PopupService.Instance is not { } popups) return;
        playerMenu?.Close();
        playerMenu = popups.ShowContextMenu(
            panelButton.Node.Rect(),
            new PopupButtonDefinition("GARAGE", _ => OpenGarage(), icon: garageIcon, iconHologram: garageIconHologram),
            new PopupButtonDefinition("PROFILE", _ => LicenseCardPopup.ShowSelf(), icon: profileIcon, iconHologram: profileIconHologram));
    }

    static void OpenGarage() => MenuNavigator.Instance.OpenGarage();
}
