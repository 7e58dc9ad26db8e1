using Vantor.App;
using Vantor.Story;
using Vantor.UI.Online;

namespace Vantor.Data;

public enum GameMode { Timed, Drift, Career }

/// <summary>What the player has picked for the next run. Only the car outlives a restart.</summary>
public static partial class SelectionState
{
    static GameMode _selectedGameMode;
    static CarDefinition? _selectedCar;
    static TrackDefinition? _selectedTrack;
    static string? _selectedStageId;

    static SelectionState() => GameLoop.Resetting += InvalidateCache;

    public static GameMode SelectedGameMode
    {
        get => _selectedGameMode;
        set
        {
            if (value == _selectedGameMode) return;
            _selectedGameMode = value;
            VantorAnalytics.TrackGameModeSelected(value.ToString(), "selection_state");
        }
    }

    /// <summary>The saved choice, else the first car. That fallback is not written to the save.</summary>
    public static CarDefinition SelectedCar
    {
        get => _selectedCar = _selectedCar.OrNull()
            ?? SavedCar
            ?? ContentRegistry.Cars.FirstOrDefault()!;
        set
        {
            _selectedCar = value;
            string id = value?.Id ?? "";
            if (Profile.selectedCarId == id) return;
            Profile.selectedCarId = id;
            SaveCoordinator.RequestCommit(SaveReason.Selection);
        }
    }

    public static bool HasSavedCarSelection => !string.IsNullOrEmpty(Profile.selectedCarId);

    public static TrackDefinition SelectedTrack
    {
        get => _selectedTrack ??= ContentRegistry.Tracks.FirstOrDefault()!;
        set
        {
            if (value == _selectedTrack) return;
            _selectedTrack = value;
            _selectedStageId = value?.DefaultStage?.Id;
        }
    }

    public static TrackStageDefinition? SelectedStage
    {
        get => SelectedTrack?.GetStage(_selectedStageId);
        set => _selectedStageId = value?.Id;
    }

    public static string? SelectedStageId => SelectedStage?.Id;

    public static bool RaceReversed
    {
        get
        {
            if (StoryRaceContext.Active is { } race) return race.ReverseDirection;
            if (VersusContext.IsActive || !RecordsRaceContext.Active) return VersusContext.Reversed;
            return SelectedStage is { ReversedByDefault: true };
        }
    }

    static PlayerProfileSaveData Profile => SaveCoordinator.Data.profile;

    // The game may have been closed in a lent car, in one picked for a single race or in player two's, which are not what the player drives.
    static CarDefinition? SavedCar => CarInventory.ActiveCarDefinition ?? ContentRegistry.GetCarById(Profile.selectedCarId);

    public static void InvalidateCache()
    {
        _selectedGameMode = GameMode.Timed;
        _selectedCar = null;
        _selectedTrack = null;
        _selectedStageId = null;
    }

    /// <summary>The next read takes the car from the save again.</summary>
    public static void ForgetSavedCar() => _selectedCar = null;
}
