/*
 * Writes the present setup of a custom race onto the screen: mode, course, cars and rival. Refresh
 * reads it all from CustomRaceSetup and SelectionState, so it has to run again after either
 * changes. It ends with Problem, whose answer decides whether the race can be started.
 */
using Vantor.Car.Preview;
using Vantor.UI.Widgets;
using static Vantor.Localization.LocalizationService;
using static Vantor.UI.Race.CustomRaceSetup;

namespace Vantor.UI.Race;

public sealed partial class CustomModeScreenView
{
    [Authored] Graphic modeArt, trackArt;
    [Authored] ArcadeText modeName, trackName;
    [Authored] Text stageLabel, directionLabel, validationLabel;
    [Authored] Node rivalCards;

    void Refresh()
    {
        modeName.Text = ModeName(Mode);
        modeArt.ShowSprite(Artwork(Mode));
        ShowCourse(SelectionState.SelectedTrack);
        ShowField();

        // One answer drives three things: a problem shows the label and locks the start button,
        // none hides the label and frees the button.
        string problem = Problem();
        (validationLabel.Value, validationLabel.Node.Active, startButton.Interactable) = (problem, problem != "", problem == "");
    }

    void ShowCourse(TrackDefinition track)
    {
        // A stage counts when the track has stages and the full loop is not chosen. Otherwise it
        // is null, and the label falls back to the full loop.
        TrackStageDefinition? stage = track is { HasStages: true } && !FullLoop ? SelectionState.SelectedStage : null;
        trackName.Text = track?.ShortName.ToUpperInvariant() ?? "-";
        trackArt.ShowSprite(track?.KeyArtFor(Conditions));
        stageLabel.Value = stage?.Code.ToUpperInvariant() ?? Get("ui.custom.full_loop", "FULL LOOP");
        directionLabel.Value = Reversed ? Get("ui.custom.reverse", "REVERSE") : Get("ui.custom.forward", "FORWARD");
    }

    void ShowField()
    {
        // Lets go of the pictures from the last refresh before ShowCar collects new ones in the
        // same list, which would otherwise grow with each refresh.
        CarPreviewCards.ReleaseAll(previewHandles);
        string own = IsVersus ? Get("ui.custom.player1_car", "PLAYER 1 CAR") : Get("ui.custom.your_car", "YOUR CAR");
        ShowCar(playerCar, own, SelectionState.SelectedCar, CarPreviewRequest.ForPlayersBuild);
        versusCar.SetShown(IsVersus);
        if (IsVersus) ShowCar(versusCar, Get("ui.custom.player2_car", "PLAYER 2 CAR"), VersusCar, CarPreviewRequest.ForPlayersBuild);

        rivalCards.Active = RequiresOpponent;
        // The rival's cards are hidden by now, so there is nothing more to fill in.
        if (!RequiresOpponent) return;
        rivalDriver.SetText(Get("ui.custom.rival", "RIVAL"), Opponent?.DisplayName ?? Get("ui.custom.no_rival_yet", "NOBODY YET"));
        rivalDriver.ShowPortrait(DriverArtwork.Portrait(Opponent!));
        string theirs = RivalCarIsDriverDefault ? Get("ui.custom.their_car", "THEIR CAR") : Get("ui.custom.rival_car", "RIVAL CAR");
        ShowCar(rivalCar, theirs, RivalCar, RivalCarPreview);
    }

    void ShowCar(SetupOptionView option, string caption, CarDefinition? car, Func<CarDefinition, CarPreviewRequest> look)
    {
        option.SetText(caption, car?.DisplayName);
        // Without a car the look is not asked for, as it needs a definition; the option gets a
        // default request.
        option.ShowCar(car, car == null ? default : look(car), previewHandles);
    }

    /// <summary>
    /// Reports the first thing that stands in the way, in the order car, track, rival, second car.
    /// The last two matter just in modes that need them.
    /// </summary>
    static string Problem()
    {
        if (SelectionState.SelectedCar == null) return Get("ui.custom.no_cars", "NO CARS ARE REGISTERED");
        if (SelectionState.SelectedTrack == null) return Get("ui.custom.no_tracks", "NO TRACKS ARE REGISTERED");
        if (RequiresOpponent && Opponent == null) return Get("ui.custom.no_rivals", "BEAT A RIVAL IN THE CAREER TO RACE THEM HERE");
        return IsVersus && VersusCar == null ? Get("ui.custom.no_second_car", "NO SECOND CAR IS AVAILABLE") : "";
    }
}
