using Vantor.Data;
using Vantor.Story;
using Vantor.Vehicle;

namespace Vantor.Race;

public sealed partial class RaceSession
{
    const float GridDoorGap = 0.6f, GridEdgeMargin = 0.3f;

    void PlaceGrid(RaceConfig config)
    {
        bool playerAside = config.StartLayout == RaceStartLayout.SideBySide && !Maths.Approximately(config.PlayerLateralOffset, 0f);
        if (playerAside && config.IsRanked) PlaceOnGrid(playerEntrant, config.PlayerLateralOffset);
        if (!config.HasOpponents || config.IsChase) return;

        // Awaits RaceTrackData: Build it once for raceRoad, under RecordKey.ArmingKey(), for all the bots.
        foreach (RaceOpponent opponent in config.Opponents)
        {
            if (opponent?.Driver == null || opponent.Car == null) continue;
            // Awaits BotCarFactory: Spawn it at GridDistanceOf(opponent) under PlayerCar.Node.Parent, with
            // RaceDifficultyResolver.ForRacing(config, opponent); when that gives a bot, SeatOpponent(opponent, bot.Car).Bot = bot
            // and add it to bots.
        }
        if (playerAside && HasOpponents)
            PlaceOnGrid(playerEntrant, FitGridLane(config.PlayerLateralOffset, PlayerCar.BodyHalfWidth, playerEntrant.GridDistance));
    }

    float GridDistanceOf(RaceOpponent opponent) => raceRoad.AdvanceRaceDistance(raceRoad.RaceStartDistance, opponent.StartAhead);

    /// <summary>Enters an opponent's car and stands it on its slot.</summary>
    internal Entrant SeatOpponent(RaceOpponent opponent, CarController_V2 car)
    {
        Entrant entrant = Enter(car, null, opponent.DisplayName.OrIfEmpty(opponent.Driver.DisplayName), opponent.StartAhead);
        entrant.GridDistance = entrant.PreviousDistance = GridDistanceOf(opponent);
        bool inLanes = activeStoryConfig.StartLayout == RaceStartLayout.SideBySide;
        float lateral = opponent.LateralOffset;
        PlaceOnGrid(entrant, inLanes ? FitGridLane(lateral, car.BodyHalfWidth, entrant.GridDistance) : lateral);
        return entrant;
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
