/*
 * Connects the buttons and car widgets of the custom race menu to CustomRaceSetup, whose static
 * state keeps the choices after the screen is hidden. Handlers are attached in OnBind, and OnShow
 * then clears what an earlier race left active and makes sure of a track and a car before Refresh
 * runs. Starting takes one of two ways: local versus hands two cars to VersusContext, while the
 * other modes build a RaceConfig and begin it in StoryRaceContext. Both end in the navigator's
 * StartRace with a ticket.
 */
using Vantor.Audio;
using Vantor.Car.Preview;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Online;
using Vantor.UI.Popups;
using Vantor.UI.Widgets;
using static Vantor.Localization.LocalizationService;
using static Vantor.UI.Race.CustomRaceSetup;

namespace Vantor.UI.Race;

/// <summary>Shows the custom race as it is set up, opens a picker for each choice, and starts it.</summary>
public sealed partial class CustomModeScreenView : ScreenController
{
    const string ModePickerPath = "UI/Menu/Popups/CustomModePickerContent";

    [Authored] Button modeButton, courseButton, startButton;
    [Authored] SetupOptionView playerCar, rivalDriver, rivalCar, versusCar;

    readonly List<CarPreviewHandle> previewHandles = [];
    PopupHandle? modePicker;

    static MenuNavigator Navigator => MenuNavigator.Instance;

    /// <summary>The car that was picked for these races does not become the one that the player drives.</summary>
    public override bool OnBackRequested()
    {
        RecordsRaceContext.AdoptPlayerCar();
        return false;
    }

    protected override void OnBind()
    {
        BindButton(modeButton, OpenModePicker);
        BindButton(courseButton, () => Navigator.OpenCustomTrackPicker());
        BindButton(startButton, StartRace);
        playerCar.Activated += () => Navigator.OpenCustomCarPicker(Pick.PlayerCar);
        rivalCar.Activated += () => Navigator.OpenCustomCarPicker(Pick.RivalCar);
        versusCar.Activated += () => Navigator.OpenCustomCarPicker(Pick.VersusCar);
        rivalDriver.Activated += () => Navigator.OpenCustomOpponentPicker();
    }

    protected override void OnShow()
    {
        // The pre-race screen and its texts ask these contexts what is coming, so a story or
        // versus race that is still active would be announced in place of the new one.
        StoryRaceContext.Clear();
        VersusContext.Clear();
        ActivePick = Pick.None;
        // Track and car are settled before Refresh, so that it does not draw a locked track or a
        // car that cannot be chosen.
        EnsureTrack();
        EnsureCar();
        Refresh();
    }

    protected override void OnHide()
    {
        CloseModePicker();
        CarPreviewCards.ReleaseAll(previewHandles);
    }

    void OpenModePicker()
    {
        if (Assets.Load<Template>(ModePickerPath) is not { } content)
        {
            Log.Error("[CustomRace] The CustomModePickerContent template is missing.");
            return;
        }
        // Closing the earlier popup first keeps modePicker the handle of the one that is open. The
        // template is checked before this, so a failed load leaves an open popup alone.
        CloseModePicker();
        modePicker = PopupService.Instance.Show(new PopupRequest(
            Get("ui.custom.pick_mode", "PICK A MODE"), "", [new PopupButtonDefinition(Get("ui.custom.close", "CLOSE"))],
            contentPrefab: content, defaultButtonIndex: 0, payload: new CustomModePickerData(Mode, OnModePicked)));
    }

    void CloseModePicker()
    {
        modePicker?.Close();
        modePicker = null;
    }

    void OnModePicked(CustomRaceMode mode)
    {
        Mode = mode;
        CloseModePicker();
        UIAudio.Play(UICue.Confirm);
        Refresh();
    }

    static void StartRace()
    {
        if (SelectionState.SelectedCar is not { } car || SelectionState.SelectedTrack is not { } track) return;
        SelectionState.SelectedGameMode = RaceMode == StoryRaceMode.DriftTrial ? GameMode.Drift : GameMode.Timed;
        // BuildConfig returns null when the mode needs an opponent and there is no driver or car
        // for him. The button then starts nothing.
        if (IsVersus) StartVersus(car, track);
        else if (BuildConfig(track) is { } config)
        {
            StoryRaceContext.Begin(config);
            Navigator.StartRace(RunTicket.ToOrigin(RunKind.Custom));
        }
    }

    static void StartVersus(CarDefinition car, TrackDefinition track)
    {
        StoryRaceContext.Clear();
        // Player two gets the player's own car when no versus car can be found. The full loop
        // counts only on a closed track, as in BuildConfig.
        VersusContext.Begin(car, VersusCar ?? car, track, Conditions, Reversed, FullLoop && track.IsClosedLoop);

        // The second turn selects player two's car, which must not stay the player's own.
        Navigator.StartRace(RunTicket.ToOrigin(RunKind.Versus, cleanup: () => SelectionState.SelectedCar = car));
    }
}
