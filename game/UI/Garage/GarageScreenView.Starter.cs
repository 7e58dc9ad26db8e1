using Vantor.Story;

namespace Vantor.UI.Garage;

// A new player's choice of a first car, which is this same screen with the starter offers in its row.
public sealed partial class GarageScreenView
{
    bool starterSelectionMode, starterSelectionHidden;

    /// <summary>True while the garage only stands behind the story's first talk.</summary>
    public static bool IsIntroBackdrop => StoryStarterCars.IsFirstRun && !StoryMissions.IntroComplete && StoryMissions.NextMission != null;

    public void EnterStarterSelection()
    {
        PendingStarterSelection = false;
        if (starterSelectionMode) return;
        starterSelectionMode = true;
        ResetViews(GarageView.StarterCarPick);
        RefreshView(immediateCamera: true);
        ApplyStarterSelectionVisibility();
    }

    void ConfirmStarterSelection(StarterCarOffer offer)
    {
        if (offer?.Car == null) return;
        bool storyWaits = StoryMissionFlow.IsAwaiting(MissionStageType.SelectStarterCar);
        if (!StoryStarterCars.StartNewGame(offer.Car.Id)) return;
        if (storyWaits) SetStarterSelectionVisible(false);
        else Navigator?.EnterCareerMap();
        StoryMissionFlow.NotifyStarterCarChosen();
    }

    void ApplyStarterSelectionVisibility() => SetStarterSelectionVisible(!IsIntroBackdrop);

    void SetStarterSelectionVisible(bool visible)
    {
        starterSelectionHidden = !visible;
        ShowPickers(Current);
        ShowCarListChrome(false);
    }
}
