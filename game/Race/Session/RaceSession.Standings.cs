/*
 * Keeps the running order and answers what the player wants to know about the cars around him.
 * SortStandings rebuilds the order from the entrants in the physics step and again for the
 * results, by finish time first and progress second. The position and the rival gap are read from
 * that list, so they are as old as the last sort. The rear threat does not use the order: it goes
 * by the distance along the road.
 */
namespace Vantor.Race;

public sealed partial class RaceSession
{
    const float RearThreatRange = 30f;

    readonly List<Entrant> standings = [];

    /// <summary>Raised when another car, or none, becomes the threat.</summary>
    public event Action RearThreatChanged;

    public IReadOnlyList<Entrant> Standings => standings;
    public RearThreatInfo RearThreat { get; private set; }

    /// <summary>
    /// A player who is not in the standings has index -1, which gives position 0 and false.
    /// </summary>
    public bool TryGetPlayerPosition(out int position, out int fieldSize)
    {
        (position, fieldSize) = (standings.IndexOf(playerEntrant) + 1, standings.Count);
        return HasOpponents && position > 0;
    }

    /// <summary>The gap to the car just ahead, or to the second when the player leads; in seconds, how long ago the one in front was where the other is.</summary>
    public bool TryGetRivalGap(
        out float metres, out float seconds, out float closingRate, out bool rivalIsAhead, out string rivalName, [NotNullWhen(true)] out Node? rivalCar)
    {
        metres = 0f;
        seconds = 0f;
        closingRate = 0f;
        rivalIsAhead = false;
        rivalName = "";
        rivalCar = null;
        int place = standings.IndexOf(playerEntrant);
        if (PlayerCar == null || place < 0 || standings.Count < 2) return false;
        Entrant rival = standings[place > 0 ? place - 1 : 1];
        if (!rival.Car.IsAlive()) return false;

        (rivalIsAhead, rivalName, rivalCar) = (place > 0, rival.Name ?? "", rival.Car.Node);
        metres = MathF.Abs(rival.Progress - playerEntrant.Progress);
        seconds = rivalIsAhead ? rival.SecondsSince(playerEntrant.Progress, countedAt) : playerEntrant.SecondsSince(rival.Progress, countedAt);
        // Positive when the gap shrinks: a player at 50 behind a rival at 45 gives 5, and the same
        // speeds with the player in front give -5.
        closingRate = (PlayerCar.ActualSpeed - rival.Car.ActualSpeed) * (rivalIsAhead ? 1f : -1f);
        return true;
    }

    // By insertion: the field is small, equal cars keep their order, and nothing is allocated.
    void SortStandings()
    {
        standings.Clear();
        foreach (Entrant entrant in entrants)
        {
            if (!IsCarActive(entrant.Car)) continue;
            int place = standings.Count;
            while (place > 0 && IsAhead(entrant, standings[place - 1])) place--;
            standings.Insert(place, entrant);
        }
    }

    bool IsAhead(Entrant one, Entrant other)
    {
        // A car without a time gets the largest float, so cars with a time come first, and two
        // without one compare as equal and go by progress.
        float time = finishTimes.GetValueOrDefault(one, float.MaxValue), otherTime = finishTimes.GetValueOrDefault(other, float.MaxValue);
        return time == otherTime ? one.Progress > other.Progress : time < otherTime;
    }

    void UpdateRearThreat()
    {
        RearThreatInfo threat = default;
        float nearest = RearThreatRange;
        foreach (Entrant entrant in entrants)
        {
            if (PlayerCar is not { } player || entrant.Bot is not { IsRunning: true } || !IsCarActive(entrant.Car)) continue;
            // Positive when the rival is behind. Every hit lowers the limit, so gaps of 25, 12 and
            // 18 m leave the car at 12 m.
            float gap = raceRoad.SignedDistanceDelta(entrant.Car.RoadDistance, player.RoadDistance);
            if (gap <= 0f || gap > nearest) continue;
            nearest = gap;
            threat =
                new(entrant.Bot, gap, entrant.Car.ForwardSpeed - player.ForwardSpeed, entrant.Car.LateralOffset - player.LateralOffset);
        }
        SetRearThreat(threat);
    }

    void SetRearThreat(RearThreatInfo threat)
    {
        bool changed = threat.Bot != RearThreat.Bot;
        // Stored before the event, so that listeners read the new threat. A new gap to the same
        // bot is stored without an event.
        RearThreat = threat;
        if (changed) RearThreatChanged.Raise();
    }
}
