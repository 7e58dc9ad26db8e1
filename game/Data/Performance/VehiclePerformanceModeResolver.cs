/*
 * Works out the mode flags of the race being set up from three sources in turn: an active story
 * race, a versus race, then the selected game mode. The first that applies decides, so a menu
 * selection cannot override a story race under way.
 */
using Vantor.Story;

namespace Vantor.Data;

[Flags]
public enum VehiclePerformanceMode { None = 0, Story = 1, TimeAttack = 2, Battle = 4 }

/// <summary>Tells which kinds of race the one being set up belongs to.</summary>
public static class VehiclePerformanceModeResolver
{
    public static VehiclePerformanceMode ResolveCurrent()
    {
        if (StoryRaceContext.Active is { } race)
        {
            // A timed story race with opponents carries all three flags, 1 + 2 + 4 = 7.
            return VehiclePerformanceMode.Story
                | (race.IsTimedTarget ? VehiclePerformanceMode.TimeAttack : 0)
                | (race.HasOpponents ? VehiclePerformanceMode.Battle : 0);
        }
        if (VersusContext.IsActive) return VehiclePerformanceMode.Battle;
        return SelectionState.SelectedGameMode switch
        {
            GameMode.Timed => VehiclePerformanceMode.TimeAttack,
            GameMode.Career => VehiclePerformanceMode.Story | VehiclePerformanceMode.Battle,
            _ => VehiclePerformanceMode.None,
        };
    }
}
