using Vantor.Race;

namespace Vantor.UI.Race;

// A race against other cars on the road.
public sealed partial class PostRaceResult
{
    const float LeastGap = 0.0005f;    // seconds

    public static string PositionText(int position) => Ordinal(position) + " PLACE";

    static string Ordinal(int position) => position switch
    {
        1 => "1ST",
        2 => "2ND",
        3 => "3RD",
        _ => $"{position}TH",
    };

    void ReadRace(RaceSession session)
    {
        int position = Math.Max(session.Results.ToList().FindIndex(entry => entry.IsPlayer) + 1, 1);
        Decide(position == 1, "VICTORY", PositionText(position));
        AddRaceField(session.Results, session.Entrants, position == 1);
    }

    /// <summary>How far apart the first two were, or the player and the winner, if the clock cannot tell.</summary>
    internal void NoteDistance(IReadOnlyList<ResultEntry> results)
    {
        if (HasDelta || results is not [{ Finished: true } winner, { } second, ..]) return;
        float metres = (winner.IsPlayer ? second : results.FirstOrDefault(entry => entry.IsPlayer)).Behind;
        if (metres <= 0f) return;
        string away = metres < 1f ? FormattableString.Invariant($"{MathF.Max(0.1f, metres):0.0} M") : $"{metres:N0} M";
        (Delta, DeltaTone) = winner.IsPlayer ? ($"{away} AHEAD", DeltaTone.Good) : ($"{away} BEHIND", DeltaTone.Bad);
    }

    /// <summary>Casts the player and the best rivals, each with the gap to the winner, and lights one of them.</summary>
    internal void AddRaceField(IReadOnlyList<ResultEntry> results, IReadOnlyList<Entrant> entrants, bool playerWon)
    {
        ResultEntry winner = results.FirstOrDefault();
        float? GapOf(ResultEntry entry) =>
            winner.Finished && entry.Finished && entry.Time - winner.Time > LeastGap ? entry.Time - winner.Time : null;
        // Whoever was still on the road has no time to compare. In a duel he has a distance, in a field a place.
        string? Written(ResultEntry entry)
        {
            if (GapOf(entry) is { } seconds) return Behind(seconds);
            int place = results.ToList().IndexOf(entry) + 1;
            if (results.Count > 2) return place > 0 ? Ordinal(place) : null;
            return winner.Finished && !entry.Finished && entry.Behind >= 1f ? $"+{entry.Behind:N0} M" : null;
        }

        ResultEntry player = results.FirstOrDefault(entry => entry.IsPlayer);
        float? playerGap = GapOf(player);
        AddPlayer(playerWon, YouName, Written(player));
        if (!HasDelta && !playerWon && playerGap is { } behind) SetGap(behind);
        if (!HasDelta && playerWon && results is [{ IsPlayer: true, Finished: true }, { Finished: true } second, ..]
            && GapOf(second) != null)
            SetGap(winner.Time - second.Time);

        // Of a large field, the best stand beside the player.
        int PlaceOf(Entrant rival) => results.ToList().FindIndex(entry => !entry.IsPlayer && entry.Name == rival.Name);
        bool lightTaken = playerWon;
        foreach (Entrant rival in entrants.Where(entrant => !entrant.IsPlayer && entrant.Car.IsAlive()).OrderBy(PlaceOf).Take(MostStaged - Cast.Count))
        {
            string? gap = Written(results.FirstOrDefault(entry => !entry.IsPlayer && entry.Name == rival.Name));
            Cast.Add(new() { Car = rival.Car, Role = StageRole.Rival, Lit = !lightTaken, Name = RivalName(rival.Name), Value = gap });
            lightTaken = true;
        }
    }

    /// <param name="tunable">The car is the player's, who can mend in the garage what it lacks.</param>
    public void NoteLoss(bool tunable, params IEnumerable<RaceLossEntry> reasons)
    {
        if (IsLoss) LossReasons = [.. reasons.Distinct().Where(entry => tunable || entry.Reason != RaceLossReason.BuildGap).Select(Tell)];
    }

    string Tell(RaceLossEntry entry) => entry switch
    {
        { Reason: RaceLossReason.CornerTime } => WorstCorner.OrIfEmpty(TellLost(entry.Value, "IN CORNERS")),
        { Reason: RaceLossReason.StraightTime } => TellLost(entry.Value, "ON STRAIGHTS"),
        { Reason: RaceLossReason.NitroUnused } => entry.Value > 1f ? $"{entry.Value:0} NITROS LEFT UNUSED" : "A NITRO LEFT UNUSED",
        { Reason: RaceLossReason.WallTouches } => $"TOUCHED THE WALL {entry.Value:0} TIMES",
        { Reason: RaceLossReason.BuildGap } => $"RIVAL'S UPGRADES ARE {(entry.Value > 1f ? $"{entry.Value:0} STAGES" : "A STAGE")} AHEAD",
        _ => "",
    };
}
