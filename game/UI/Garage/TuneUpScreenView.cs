using Vantor.Audio;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Popups;
using Vantor.UI.Rewards;
using Vantor.UI.Tutorial;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

/// <summary>After a race that paid workshop points: the active car's next parts, so that the points can be spent at once.</summary>
public sealed class TuneUpScreenView : ScreenController, IOpensDirectly
{
    const float CalmSeconds = 0.8f, AgainSeconds = 0.5f, RowY = 212f, RoomForNote = 140f;

    static Action? continuation, gone;

    [Authored] Text carLabel;
    [Authored] HorizontalCarousel partRow;
    [Authored] Button buyButton, continueButton;
    [Authored] PayButton buyPay;
    [Authored] Slab continuePlate;
    [Authored] PerformanceSummaryTile sheet;
    [Authored] Node nothingLeft, engineLeft;

    IReadOnlyList<VehicleUpgradeDefinition> shown = [];
    CarDefinition car;
    bool leaving, notesWait;
    float readAt;

    static TuneUpScreenView() => GameLoop.Resetting += () => (IsPostRace, continuation, gone) = (false, null, null);

    public static bool IsPostRace { get; private set; }
    public override bool HasInternalBack => true;

    VehicleUpgradeDefinition? CentredPart => shown.ElementAtOrDefault(partRow.SelectedIndex);

    /// <param name="hidden">Comes after <paramref name="leave"/>, once nothing of this screen is left in the picture.</param>
    public static void PrepareForPostRace(Action leave, Action? hidden = null) => (IsPostRace, continuation, gone) = (true, leave, hidden);

    public void PrepareDirectOpen(Arguments arguments) => PrepareForPostRace(() => MenuNavigator.Instance.EnterCareerMap());

    public override bool OffersBack(BackButton plaque) => false;

    /// <summary>Once the row has moved its cards.</summary>
    protected override int Order => HookOrder.AfterCameras;

    public override void Tick()
    {
        if (notesWait && !LevelUpPopup.IsBusy) ReleaseNotes();
        // The taps that answer the notes may go on, too.
        if (TutorialHighlighter.IsActive && Input.WasTapped && !buyButton.IsPressed) readAt = Time.UnscaledNow + CalmSeconds;
    }

    /// <summary>There is no way back to the results, so the system's back goes on.</summary>
    public override bool OnBackRequested()
    {
        Continue();
        return true;
    }

    protected override void OnBind()
    {
        BindButton(buyButton, Buy);
        UIAudio.AddRefusalSound(buyButton);
        BindButton(continueButton, Continue);
        partRow.SelectionChanged += OnCentred;
        partRow.Confirmed += OnConfirmed;
    }

    protected override void OnUnbind()
    {
        UnbindButton(buyButton, Buy);
        UnbindButton(continueButton, Continue);
        partRow.SelectionChanged -= OnCentred;
        partRow.Confirmed -= OnConfirmed;
    }

    protected override void OnShow()
    {
        (leaving, readAt) = (false, Time.UnscaledNow + CalmSeconds);

        // A rise in level is celebrated first, and then the part is explained.
        notesWait = LevelUpPopup.IsBusy;
        if (notesWait) ContextualTutorialService.Hold();
        // The first time a note stands below the cards. Later they leave the player's car free.
        partRow.Node.Rect().Position = new Vector2(0f, ContextualTutorialService.IsCompleted("first_tune_up") ? RowY : RowY + RoomForNote);
        StoryEconomy.Changed += RefreshPrices;
        WorkshopPoints.Changed += RefreshPrices;
        Rebuild(select: 0);
    }

    // Behind the card lies wet road, the dearest thing in the picture.
    protected override void OnLateFrame()
    {
        if (Visible && !Leaving) Camera.Main?.HiddenPart = StageCover.Largest;
    }

    protected override void OnHide()
    {
        StoryEconomy.Changed -= RefreshPrices;
        WorkshopPoints.Changed -= RefreshPrices;
        IsPostRace = false;
        if (notesWait) ReleaseNotes();
        (Action? hidden, gone) = (gone, null);
        hidden?.Invoke();
    }

    void ReleaseNotes()
    {
        notesWait = false;
        ContextualTutorialService.Release();
    }

    WorkshopPoints.PartQuote QuoteOf(VehicleUpgradeDefinition part) => new(TuneUpOffer.Price(car, part));

    void OnCentred(int index) => RefreshBuyButton();

    void OnConfirmed(int index) => Buy();

    void Rebuild(int select)
    {
        car = TuneUpOffer.Car!;
        shown = TuneUpOffer.NextParts(car);
        carLabel.Value = car?.DisplayName.ToUpperInvariant() ?? "";
        bool built = car != null && TuneUpOffer.CompletedStage(car) == CarUpgradePlan.MaxStageIndex;
        (nothingLeft.Active, engineLeft.Active) = (shown.Count == 0 && built, shown.Count == 0 && !built);
        SetShown(partRow, shown.Count > 0);
        // The sheet reads the selected car, which after a race in a lent one is not the car that is tuned.
        SetShown(sheet, car != null && car == SelectionState.SelectedCar);
        sheet.Refresh();
        partRow.EnsureCardCount(shown.Count);
        foreach (var (part, card) in shown.Zip(partRow.Cards.OfType<GarageRowCard>()))
        {
            card.SetDetails(null, part.DisplayName.OrIfBlank("-").ToUpperInvariant());
            card.SetArtwork(part.Icon);
            card.SetAction(LocalizationService.Get("ui.garage.card.install", "INSTALL"));
            card.HideSlot();
            card.Look.Node.GetOrAdd<StageCover>();
            card.Look.CoolFoot = true;
        }
        if (shown.Count > 0) partRow.Select(Math.Clamp(select, 0, shown.Count - 1), immediate: true);
        RefreshPrices();
    }

    void RefreshPrices()
    {
        if (!this.IsAlive()) return;
        foreach (var (part, card) in shown.Zip(partRow.Cards)) card.SetPartPrice(QuoteOf(part));
        RefreshBuyButton();
    }

    void RefreshBuyButton()
    {
        SetShown(buyButton, CentredPart != null);
        // One thing glows: the part, or else the way on.
        continuePlate.Kind = CentredPart != null ? SlabKind.Cancel : SlabKind.Act;
        sheet.SetUpgradePreview(CentredPart, TuneUpOffer.CompletesStage(car, CentredPart));
        if (CentredPart is not { } part) return;
        WorkshopPoints.PartQuote quote = QuoteOf(part);
        string install = LocalizationService.Get("ui.garage.card.install", "INSTALL");
        buyPay.Set($"{install} {CurrencyIcons.WorkshopPoints(quote.Points)}", quote.Affordable);
        buyButton.Interactable = quote.Affordable;
    }

    void Buy()
    {
        if (leaving || !IsRead() || CentredPart is not { } part || !TuneUpOffer.Affordable(car, part)) return;
        CarDefinition tuned = car;
        int price = TuneUpOffer.Price(tuned, part), stageBefore = TuneUpOffer.CompletedStage(tuned);
        if (TuneUpOffer.Split(tuned, part) is (var covering, 0))
        {
            BuyWith(covering);
            return;
        }
        PurchasePopup.Show(new PurchaseOffer(
            heading: null, part.DisplayName, price, () => BuyWith(WorkshopPoints.Balance), PurchaseCurrency.Silver,
            detail: part.Description, icon: part.Icon, confirmLabel: "INSTALL", currentPrice: () => TuneUpOffer.Price(tuned, part),
            revalidate: () => TuneUpOffer.Car == tuned && TuneUpOffer.NextParts(tuned).Any(next => next.Id == part.Id),
            confirmedWithWorkshopPoints: (_, points) => BuyWith(points), fitCar: tuned));

        void BuyWith(int points)
        {
            if (!TuneUpOffer.TryBuy(tuned, part, price, points) || !this.IsAlive()) return;
            Pointers.EndDoubleClick();
            UIAudio.Play(UICue.Purchase);
            StageUpMoment.ShowIfAdvanced(tuned, stageBefore, TuneUpOffer.CompletedStage(tuned), dismissed: null);
            int bought = partRow.SelectedIndex;
            Rebuild(bought);
            partRow.CloseGap(fromRight: bought < shown.Count);
        }
    }

    /// <summary>
    /// Points are spent without asking, so taps that go on from the scenes before this screen must not reach a part. Whoever sees that
    /// nothing came of one and presses again means it.
    /// </summary>
    bool IsRead()
    {
        if (Time.UnscaledNow >= readAt) return true;
        readAt = Time.UnscaledNow + AgainSeconds;
        return false;
    }

    void Continue()
    {
        if (leaving) return;
        leaving = true;
        (Action? leave, continuation) = (continuation, null);
        leave?.Invoke();
    }
}
