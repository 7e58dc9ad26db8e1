using Vantor.AI;
using Vantor.Data;
using Vantor.Story;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>
/// How much slower each story race's quickest rival is than the slowest starter driven flat out on a neutral thumb, each alone
/// on the road and without nitro: at the profile's pace, and a little to either side of it.
/// </summary>
public static class StoryMargins
{
    static readonly float[] PaceSteps = [0f, -0.02f, 0.02f];

    public static void Print()
    {
        IEnumerable<RaceConfig> missions =
            from mission in ContentRegistry.StoryMissions
            from stage in mission.stages.Index()
            select RaceConfigFactory.FromMissionStage(mission, stage.Item, stage.Index);
        foreach (RaceConfig config in missions.Concat(MapCareerEvents.All.Select(MapCareerEvents.BuildConfig)).ToArray())
            if (config is { HasOpponents: true, IsDrivingTutorial: false, Mode: StoryRaceMode.Sprint or StoryRaceMode.Battle })
                Print(config);
    }

    static void Print(RaceConfig config)
    {
        using var road = new SoloRoad(config);
        RaceDifficultyProfile profile = RaceDifficultyResolver.For(config, config.Opponents[0]);
        CarController_V2[] starters =
            [.. StoryStarterCars.GetStarterCars().Select(model => road.AddPlayer(model, profile.expectedPlayerStage, PlayerSkill.Regular))];
        CarController_V2[][] rivals = [.. PaceSteps.Select(step => config.Opponents.Select(rival => Rival(rival, step)).ToArray())];
        Dictionary<CarController_V2, float> times = road.Time([.. starters, .. rivals.SelectMany(field => field)]);
        float slowest = starters.Max(car => times[car]);
        var margins = PaceSteps.Zip(rivals, (step, field) =>
            $"{profile.basePace + step:0.00}: {field.Min(car => times[car]) / slowest - 1f,6:P1}");
        Console.WriteLine($"{profile.Name,-34}{slowest,6:0.0} s   {string.Join("   ", margins)}");

        CarController_V2 Rival(RaceOpponent rival, float step)
        {
            RaceDifficultyProfile paced = RaceDifficultyResolver.For(config, rival).CloneForRuntime();
            (paced.basePace, paced.nitro) = (profile.basePace + step, RivalNitroPolicy.None);
            return road.AddRival(rival.Driver, rival.Car, paced);
        }
    }
}
