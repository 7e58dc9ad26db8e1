/*
 * Gives the deliveries of the ladder their cars. For keeps a table by challenge id, which Spread
 * fills by walking the ladder in order. Pick chooses from a window of cars around the tier's
 * difficulty and looks back at earlier picks, so a change to one rung can shift the cars of later
 * ones.
 */
namespace Vantor.Story;

/// <summary>Spreads the catalogue's cars over the ladder of deliveries: quicker ones higher up, and none twice in a short while.</summary>
static class DeliveryModels
{
    const int DeliveryRepeatGap = 4;

    static CareerChallengeDefinition[] builtFrom;
    static Dictionary<string, CarDefinition> models;

    public static CarDefinition? For(string challengeId)
    {
        // Compared by reference: the table is rebuilt when the registry holds another array, not
        // when an element changes.
        if (builtFrom != ContentRegistry.CareerChallenges)
        {
            builtFrom = ContentRegistry.CareerChallenges;
            models = Spread(CareerChallenges.GetModeSequence(StoryRaceMode.Delivery), RaceConfigFactory.CarsByPerformance());
        }
        return models.GetValueOrDefault(challengeId);
    }

    internal static Dictionary<string, CarDefinition> Spread(IEnumerable<CareerChallengeDefinition> ladder, List<CarDefinition> cars)
    {
        Dictionary<string, CarDefinition> spread = [];
        List<int> picks = [];
        foreach (var challenge in cars.Count > 0 ? ladder : [])
        {
            // A set car that is not in the list gives -1; that challenge gets no entry and leaves
            // no trace in picks.
            int pick = challenge.DeliveryCar != null ? cars.IndexOf(challenge.DeliveryCar) : Pick(challenge, cars.Count, picks);
            if (pick < 0) continue;
            spread[challenge.Id] = cars[pick];
            picks.Add(pick);
        }
        return spread;
    }

    static int Pick(CareerChallengeDefinition challenge, int carCount, List<int> picks)
    {
        float centre = RaceConfigFactory.TierDifficulty(challenge.Tier) * (carCount - 1);
        // With 21 cars and a difficulty of 0.5 the centre is 10 and the reach 4.2, so the window
        // runs from 6 to 14.
        float reach = Math.Max(0.2f * carCount, 2.5f);
        int low = Math.Max(Maths.RoundToInt(centre - reach), 0);
        int high = Math.Min(Maths.RoundToInt(centre + reach), carCount - 1);
        uint hash = Fnv.Hash32(challenge.Id.AsSpan());
        // At most high - low recent picks are taken out, one fewer than the window holds, so First
        // always finds a car. Less used cars go first, and the hash settles ties the same way each
        // time.
        return Enumerable.Range(low, high - low + 1)
            .Except(picks.TakeLast(Math.Min(DeliveryRepeatGap, high - low)))
            .OrderBy(index => picks.Count(pick => pick == index))
            .ThenByDescending(index => TieBreak(hash, index))
            .First();
    }

    static uint TieBreak(uint hash, int index)
    {
        uint mixed = hash ^ ((uint)index * 0x9E3779B1);
        mixed = (mixed ^ (mixed >> 15)) * 739982445;
        return mixed ^ (mixed >> 12);
    }
}
