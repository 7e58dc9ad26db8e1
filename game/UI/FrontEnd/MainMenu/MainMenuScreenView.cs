/*
 * Runs the main menu screen: it binds the carousel, buttons and status events, and restores cards,
 * artwork, car photo and stage on each show. Selecting a card moves the stage's focus, and
 * confirming one checks its gate before navigating. The last index outlives hiding, so the player
 * returns to the same card. OnBind and OnUnbind have to mirror each other, as do the resources
 * taken in OnShow and those given back in OnBeginHide and OnHide.
 */
using Vantor.App;
using Vantor.Car.Preview;
using Vantor.Online;
using Vantor.UI.Framework;
using Vantor.UI.Popups;
using Vantor.UI.Widgets;

namespace Vantor.UI.FrontEnd;

/// <summary>
/// The home of the menus: play and garage on two large cards, and the store, the wheel, friends and settings around them.
/// </summary>
public sealed partial class MainMenuScreenView : ScreenController
{
    const int DefaultCardIndex = 0, PlayCardIndex = 0, GarageCardIndex = 1;

    [Authored] HorizontalCarousel menuRow;
    [Authored(Optional = true)] Graphic playArtworkMasked;

    readonly StoryAreaPreview storyPreview = new(typeof(MainMenuScreenView), stageFeaturedCar: true);
    readonly List<CarPreviewHandle> photos = [];
    int lastIndex = -1;

    /// <summary>
    /// Cached so that setting and clearing the prompt's screen pass the same delegate instance.
    /// </summary>
    Func<bool> RegistrationGate => field ??= () => !IsTransitionCovered;

    public override void Tick()
    {
        // A pending online introduction plays on the play screen, so the player is taken there
        // once navigation is accepted and neither a transition nor a popup is in the way.
        if (EarlyCareerReceipts.OnlineIntroPending && MenuNavigator.Instance is { AcceptsUserNavigation: true } navigator
            && !IsTransitionCovered && PopupService.Instance is not { IsOpen: true })
            navigator.OpenPlay();
        if (Time.UnscaledNow < nextWheelClockRefresh) return;
        nextWheelClockRefresh = Time.UnscaledNow + 1f;
        RefreshWheelSpinStatus();
    }

    /// <summary>
    /// Before any selection lastIndex is -1, which counts as the play card.
    /// </summary>
    public override void DressStage() => storyPreview.Apply(storyFocused: lastIndex <= PlayCardIndex);

    protected override void OnBind()
    {
        menuRow.SelectionChanged += OnCardSelected;
        menuRow.Confirmed += OnCardConfirmed;
        menuRow.RefreshCards();
        foreach ((Button button, Action open) in Entries) BindButton(button, open);
        WheelSpinWallet.Changed += RefreshWheelSpinStatus;
        ClubEconomy.Changed += RefreshWheelSpinStatus;
        OnlineStatus.Changed += OnOnlineStatusChanged;
        SupabaseBootstrap.FriendsChanged += RefreshFriendsBadge;
    }

    protected override void OnUnbind()
    {
        menuRow.SelectionChanged -= OnCardSelected;
        menuRow.Confirmed -= OnCardConfirmed;
        // Entries builds a new array here, but delegates for the same method and target compare
        // equal, so these match the ones bound.
        foreach ((Button button, Action open) in Entries) UnbindButton(button, open);
        WheelSpinWallet.Changed -= RefreshWheelSpinStatus;
        ClubEconomy.Changed -= RefreshWheelSpinStatus;
        OnlineStatus.Changed -= OnOnlineStatusChanged;
        SupabaseBootstrap.FriendsChanged -= RefreshFriendsBadge;
    }

    protected override void OnShow()
    {
        AccountCreationPrompt.SetSafeScreen(RegistrationGate);
        RefreshAccountUi();
        menuRow.Select(Math.Max(lastIndex, DefaultCardIndex), immediate: true);
        RefreshPlayCardArt();
        // The old leases go first, since ShowCar is given the same list for the new ones.
        CarPreviewCards.ReleaseAll(photos);
        Card(GarageCardIndex)?.Node.Get<HubCard>()!.ShowCar(CarPreviewRequest.ForLocalSetup(SelectionState.SelectedCar), photos);
        DressStage();
        // Zero makes the next Tick refresh the wheel too, restarting the one-second rhythm from
        // there.
        nextWheelClockRefresh = 0f;
        RefreshWheelSpinStatus();
    }

    /// <summary>
    /// The stage preview is let go as hiding begins, while the car photo is held until OnHide.
    /// </summary>
    protected override void OnBeginHide() => storyPreview.Release();

    protected override void OnHide()
    {
        AccountCreationPrompt.ClearSafeScreen(RegistrationGate);
        CarPreviewCards.ReleaseAll(photos);
    }

    static bool CanOpen(FeatureId feature) => FeatureAccess.Resolve(feature).CanOpen;

    static FeatureId GateOf(int card) => card == PlayCardIndex ? FeatureId.PlayMap : FeatureId.MainMenu;

    /// <summary>
    /// Gives null for an index outside the row, so callers have to allow for a missing card.
    /// </summary>
    SelectionCard? Card(int index) => menuRow.Cards.ElementAtOrDefault(index);

    void OnCardSelected(int index)
    {
        lastIndex = index;
        storyPreview.Apply(storyFocused: index == PlayCardIndex);
    }

    void OnCardConfirmed(int index)
    {
        // The gate is resolved again at the press instead of trusting the lock drawn at the last
        // refresh.
        if (!CanOpen(GateOf(index)) || MenuNavigator.Instance is not { } navigator) return;
        if (index == GarageCardIndex) navigator.OpenGarage();
        else if (index == PlayCardIndex) ConfirmWithCardTransition(menuRow, navigator.OpenPlay);
    }

    void RefreshPlayCardArt()
    {
        Card(GarageCardIndex)?.SetArtwork(PreviewArtworkCatalog.Get(PreviewArtworkId.Garage));
        // Without catalogue art the play card keeps the picture it has.
        if (PreviewArtworkCatalog.Get(PreviewArtworkId.Play) is { } road) Card(PlayCardIndex)?.SetArtwork(road);
        ChapterIconArt.Apply(playArtworkMasked, ChapterIconArt.CurrentChapterIcon);
    }
}
