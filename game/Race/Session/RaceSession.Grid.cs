using Vantor.AI;
using Vantor.Car.Look;
using Vantor.Replay;
using Vantor.Story;
using Vantor.Vehicle;

namespace Vantor.Race;

public sealed partial class RaceSession
{
    const float GridDoorGap = 0.6f, GridEdgeMargin = 0.3f;

    /// <summary>What rain leaves an opponent of his pace: about as much as it leaves the player.</summary>
    const float RainPace = 0.93f;

    RaceTrackData? trackData;

    /// <summary>The race's road as its opponents know it, built when the first of them asks.</summary>
    public RaceTrackData? TrackData =>
        trackData ??= raceRoad.IsAlive() ? RaceTrackData.Build(raceRoad, GhostRecorder.CurrentTrackKey()) : null;

    /// <summary>An opponent beside the player's car, not yet entered; null when its car cannot be made.</summary>
    public BotDriver? SpawnBot(
        BotDriverDefinition driver, CarDefinition? model, float distance, RaceDifficultyProfile difficulty, bool playerBuild = false) =>
        BotCarFactory.Spawn(
            driver, model, TrackData, SelectionState.SelectedTrack, PlayerCar?.Node.Parent, distance, difficulty, 0f, playerBuild);

    void PlaceGrid(RaceConfig config)
    {
        bool playerAside = config.StartLayout == RaceStartLayout.SideBySide && !Maths.Approximately(config.PlayerLateralOffset, 0f);
        if (playerAside && config.IsRanked) PlaceOnGrid(playerEntrant, config.PlayerLateralOffset);
        if (!config.HasOpponents || config.IsChase) return;

        foreach (RaceOpponent opponent in config.Opponents)
            if (opponent != null) SpawnOpponent(config, opponent);
        if (playerAside && HasOpponents)
            PlaceOnGrid(playerEntrant, FitGridLane(config.PlayerLateralOffset, PlayerCar!.BodyHalfWidth, playerEntrant.GridDistance));
    }

    float GridDistanceOf(RaceOpponent opponent) => raceRoad.AdvanceRaceDistance(raceRoad.RaceStartDistance, opponent.StartAhead);

    void SpawnOpponent(RaceConfig config, RaceOpponent opponent)
    {
        RaceDifficultyProfile difficulty = RaceDifficultyResolver.ForRacing(config, opponent);
        if (StoryRaceContext.ConditionsFor(SelectionState.SelectedTrack).IsRaining) difficulty = difficulty.Slowed(RainPace);
        if (SpawnBot(opponent.Driver, opponent.Car, GridDistanceOf(opponent), difficulty, opponent.UsePlayerBuild) is not { } bot) return;
        CarController_V2 car = bot.Car;
        // What brings him back to the player is mostly power, which wet tyres would spin away. So rain takes pace from him in place of grip.
        car.SetWetness(0f);
        Entrant entrant = Enter(car, bot, opponent.DisplayName.OrIfEmpty(opponent.Driver.DisplayName), opponent.StartAhead);
        LicensePlateView.GiveOwnNumber(car.Node, entrants.Where(other => other.Car != car).Select(other => other.Car.Node));
        entrant.GridDistance = entrant.PreviousDistance = GridDistanceOf(opponent);
        bool inLanes = activeStoryConfig!.StartLayout == RaceStartLayout.SideBySide;
        float lateral = opponent.LateralOffset;
        PlaceOnGrid(entrant, inLanes ? FitGridLane(lateral, car.BodyHalfWidth, entrant.GridDistance) : lateral);
    }

    /// <summary>The inner door stands half a gap off the centre line, as far as the road's width allows.</summary>
    float FitGridLane(float lateral, float carHalfWidth, float distance)
    {
        if (MathF.Abs(lateral) < 0.01f) return lateral;
        float side = MathF.Sign(lateral);
        float room = raceRoad.GetHalfWidthAtDistance(distance, side) - GridEdgeMargin - carHalfWidth;
        return side * MathF.Max(GridDoorGap / 2f, MathF.Min(carHalfWidth + GridDoorGap / 2f, room));
    }

    static void PlaceOnGrid(Entrant entrant, float lateral)
    {
        entrant.GridLateral = lateral;
        entrant.Car.TeleportToDistance(entrant.GridDistance, 0f, lateral);
    }
}
