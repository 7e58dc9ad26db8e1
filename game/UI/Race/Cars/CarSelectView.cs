/*
 * Lets the player choose a car from a grid, either on the way to the track selection or as a pick
 * for another setup screen. OnShow resolves the cars on offer, parks the player's own car where
 * needed and makes the highlighted one the selection. Each tap then changes SelectionState and the
 * car on the plate. Confirm stores the choice where the active pick wants it, while going back,
 * hiding or quitting puts a parked car back. Both ActivePick values steer all this, so they must
 * be set before the screen is shown.
 */
using Vantor.Audio;
using Vantor.Car.Preview;
using Vantor.Race;
using Vantor.UI.Framework;
using Vantor.UI.Online;
using Vantor.UI.Widgets;
using static Vantor.UI.Race.CustomRaceSetup;

namespace Vantor.UI.Race;

/// <summary>
/// A grid of cars below the one that turns on the plate. The highlighted car is always the selection's, so the player's own is
/// parked while one is picked for somebody else.
/// </summary>
public sealed partial class CarSelectView : ScreenController
{
    const int CardPicturePixels = 256;

    [Authored] ScrollView scroll;
    [Authored] GridLayout grid;
    [Authored] Template cardTemplate;
    [Authored] ArcadeText carName;
    [Authored] Button doneButton;

    readonly List<CarPickCard> cards = [];
    /// <summary>
    /// Holds on the rendered pictures of the cards, let go when the grid is refilled or the screen
    /// hides.
    /// </summary>
    readonly List<CarPreviewHandle> previewHandles = [];
    CarDefinition[] cars = [];
    /// <summary>
    /// The selection to restore, for a pick for somebody else and for a record race. Null means
    /// that nothing is parked.
    /// </summary>
    CarDefinition? parkedPlayerCar, recordParkedCar;
    int lastCarIndex = -1;

    /// <summary>
    /// Two owned cars of the same definition give one entry, and those without a definition are
    /// left out.
    /// </summary>
    public static CarDefinition[] OwnedCarDefinitions =>
        [.. CarInventory.OwnedCars.Where(owned => owned != null).Select(CarInventory.DefinitionOf).OfType<CarDefinition>().Distinct()];

    /// <summary>Every car that has a model to drive.</summary>
    public static CarDefinition[] Catalogue => DriveSetup.Cars;

    public static bool PicksForeignCar => ActivePick is Pick.RivalCar or Pick.VersusCar;

    static bool PicksForRecords => RecordRaceSetupScreenView.ActivePick == RecordRaceSetupScreenView.Pick.Car;
    static bool PicksForCustom => ActivePick == Pick.PlayerCar || PicksForeignCar;

    static CarDefinition? CarForActivePick => ActivePick switch
    {
        Pick.VersusCar => VersusCar,
        Pick.RivalCar => RivalCar,
        _ => SelectionState.SelectedCar,
    };

    /// <summary>
    /// A rival's car has its own list. The other picks offer what the player owns, or the catalogue
    /// in its place, and without a pick the whole catalogue is open.
    /// </summary>
    public static CarDefinition[] ResolveOfferedCars()
    {
        if (ActivePick == Pick.RivalCar) return RivalCarChoices;
        return PicksForRecords || PicksForCustom ? OwnedCarsOrCatalogue : Catalogue;
    }

    public override bool OnBackRequested()
    {
        // Restores the parked car, so cars tapped while browsing for a rival, a second player or a
        // record race do not stick.
        EndPick();
        return false;
    }

    protected override void OnBind()
    {
        BindButton(doneButton, Confirm);
        turntable.Follow(dragSurface);
    }

    protected override void OnShow()
    {
        cars = ResolveOfferedCars();
        FillCards();
        // Parking has to come before the highlighted car is written to the selection below, or the
        // player's own would be lost.
        if (PicksForRecords) recordParkedCar = SelectionState.SelectedCar;
        if (PicksForeignCar) parkedPlayerCar = SelectionState.SelectedCar;

        // A car that is not on offer gives -1, which becomes the first card.
        lastCarIndex = Math.Max(Array.IndexOf(cars, CarForActivePick), 0);
        if (cars.Length > 0) SelectionState.SelectedCar = cars[lastCarIndex];
        ShowChosen(lastCarIndex);
        // The cells need their final places before the scroll view can be moved to one of them.
        Layouts.RebuildNow(grid.Node);
        Canvases.UpdateNow();
        scroll.ScrollToCell(grid, lastCarIndex, cars.Length);
        OpenShowcase();
    }

    protected override void OnHide()
    {
        PutBackParkedCars();
        CloseShowcase();
        CarPreviewCards.ReleaseAll(previewHandles);
    }

    // The selection is saved with every tap, so a borrowed car must not be what the next start finds.
    protected override void OnQuit() => PutBackParkedCars();

    static bool IsRivalsOwnCar(CarDefinition car) => ActivePick == Pick.RivalCar && BotCarSetup.UsesAuthoredLoadout(Opponent, car);

    /// <summary>
    /// The rival's own car is shown as the rival drives it, any other in the player's build.
    /// </summary>
    static CarPreviewRequest LookOf(CarDefinition car) =>
        IsRivalsOwnCar(car) ? CarPreviewRequest.ForBotDriver(Opponent, car) : CarPreviewRequest.ForPlayersBuild(car);

    void FillCards()
    {
        CarPreviewCards.ReleaseAll(previewHandles);
        // The handler asks the tapped card for its index, so a card that is used again for another
        // car still reports the right one.
        cards.Fit(cars.Length, cardTemplate, grid.Node, card => card.Bind(tapped => OnCarSelected(tapped.Index)));
        for (int i = 0; i < cars.Length; i++)
        {
            (CarPickCard card, CarDefinition car) = (cards[i], cars[i]);
            card.Node.Name = "CarCard_" + car.Id;
            card.Show(i, car.DisplayName.ToUpperInvariant());
            card.ShowTag(IsRivalsOwnCar(car) ? LocalizationService.Get("ui.custom.their_car", "THEIR CAR") : null);
            card.ShowStock(car.PreviewImage);

            // A car the player does not own keeps its stock picture if it has one. Its render is
            // cleared, as the card may have shown another car before.
            if (IsRivalsOwnCar(car) || CarInventory.OwnsModel(car.Id) || car.PreviewImage == null) ShowBuild(card, car);
            else CarPreviewCards.Clear(card.Render);
        }
    }

    /// <summary>
    /// The stock picture stays up until the render has landed, so the card is not blank while it
    /// waits.
    /// </summary>
    void ShowBuild(CarPickCard card, CarDefinition car) => CarPreviewCards.BindImage(
        card.Render, LookOf(car).WithDetail(CardPicturePixels), previewHandles, landed: () => card.ShowStock(null));

    void ShowChosen(int index)
    {
        for (int i = 0; i < cars.Length; i++) cards[i].SetOn(i == index);
        carName.Text = cars.ElementAtOrDefault(index)?.DisplayName.ToUpperInvariant() ?? "-";
    }

    void OnCarSelected(int index)
    {
        // A second tap on the highlighted card moves the cursor on to the done button and spawns
        // nothing.
        if (index == lastCarIndex)
        {
            // The arrows would first go through all the cars.
            KeyCursor.LeadOn(doneButton.Node);
            return;
        }
        // From card 3 to card 1 the direction is -1, from 1 to 3 it is 1. It is not 0 here, which
        // would set the car down without a slide.
        int direction = index < lastCarIndex ? -1 : 1;
        (SelectionState.SelectedCar, lastCarIndex) = (cars[index], index);
        ShowChosen(index);
        SpawnPreviewCar(direction);
    }

    /// <summary>
    /// Forgets the record's parked car first, so that EndPick does not undo the choice. The
    /// player's parked car is kept, since a car picked for somebody else must not stay selected.
    /// </summary>
    void Confirm()
    {
        if (cars.ElementAtOrDefault(lastCarIndex) is not { } car) return;
        (SelectionState.SelectedCar, recordParkedCar) = (car, null);
        UIAudio.Play(UICue.Confirm);
        if (!PicksForRecords && !PicksForCustom)
        {
            MenuNavigator.Instance.OpenTrackSelect();
            return;
        }

        // Has to be stored before EndPick, which clears the pick that these two checks read.
        if (ActivePick == Pick.RivalCar) RivalCar = car;
        if (ActivePick == Pick.VersusCar) VersusCar = car;
        EndPick();
        MenuNavigator.Instance.Back();
    }

    void EndPick()
    {
        (ActivePick, RecordRaceSetupScreenView.ActivePick) = (Pick.None, RecordRaceSetupScreenView.Pick.None);
        PutBackParkedCars();
    }

    /// <summary>
    /// Can be called more than once on the way out: the first call empties both fields, and later
    /// ones change nothing.
    /// </summary>
    void PutBackParkedCars()
    {
        if ((parkedPlayerCar ?? recordParkedCar) is { } own) SelectionState.SelectedCar = own;
        parkedPlayerCar = recordParkedCar = null;
    }
}
