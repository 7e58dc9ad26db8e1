/*
 * Keeps a fixed table of twelve returning rivals, casts them in offers and records how the player
 * does against them. The index carries the meaning: divided by four it gives the home pass, and
 * the remainder gives the slot, so index 7 is the fastest of pass 1. EnsureRegulars fills and
 * renews the table, CastRegular then picks from it, and NoteRaceResult adds the wins that later
 * bring new cars, retirement, visitors and the fastest rival.
 */
using static Vantor.Data.BotRaceArc;

namespace Vantor.Story;

// Four rivals on each pass who come back, grow stronger and at last retire. The fourth is the pass's fastest, and stays.
public static partial class SideWork
{
    const int RegularsPerPass = 4, RegularPasses = 3, RegularCount = RegularsPerPass * RegularPasses;
    const int FastestSlot = 3;
    const int RetireWins = 6, FastestNewCarWins = 4;
    const int WinsToMeetTheFastest = 5, StreakToMeetTheFastest = 3;
    const int VisitorShare = 15;    // per cent

    static readonly BotRaceArc[] RegularArcs =
    [
        Steady, FastStarter, PressureBreaker, LatePusher,
        Unstable, Steady, FrontRunner, ComebackDriver,
        Unstable, FastStarter, FrontRunner, LatePusher,
    ];

    public static BotRaceArc RegularArc(int index) => index is >= 0 and < RegularCount ? RegularArcs[index] : Steady;

    /// <summary>
    /// A successor in the same slot gets a key of its own, such as "reg.5.g2" after "reg.5", and
    /// with it a face and a car chosen afresh.
    /// </summary>
    public static string RegularSeedKey(SideRegular regular, int index) =>
        regular.generation == 0 ? $"reg.{index}" : $"reg.{index}.g{regular.generation}";

    public static bool RegularFor(string offerId, [NotNullWhen(true)] out SideRegular? regular) => RegularFor(offerId, out regular, out _);

    public static bool RegularFor(string offerId, [NotNullWhen(true)] out SideRegular? regular, out int index)
    {
        index = Offer(offerId)?.regular ?? -1;
        regular = index < RegularCount ? Data.regulars.ElementAtOrDefault(index) : null;
        // Seed 0 marks a slot whose rival has not been met yet, which counts as no regular. The
        // index becomes -1 too, so callers can test either result.
        if (regular is not { seed: not 0 }) (regular, index) = (null, -1);
        return regular != null;
    }

    /// <summary>The key under which the rival's face is chosen, so that one who returns is recognised.</summary>
    public static string FaceKey(string offerId)
    {
        if (RegularFor(offerId, out var regular, out int index)) return RegularSeedKey(regular, index);
        return Offer(offerId) is { grudge: true, rivalKey.Length: > 0 } rematch ? rematch.rivalKey : offerId;
    }

    /// <summary>Whether a pass already has somebody with the face that a key stands for.</summary>
    static bool FaceStandsOn(int pass, string faceKey) => Data.offers.Exists(offer => !offer.IsJob && SideState.PassOf(offer.trackId) == pass
        && DriverArtwork.UnknownFace(FaceKey(offer.id), 0) == DriverArtwork.UnknownFace(faceKey, 0));

    /// <summary>Wins and losses are the player's.</summary>
    public static SideHistory HistoryOf(string offerId, out int wins, out int losses)
    {
        var offer = Offer(offerId);
        if (offer is { grudge: true })
        {
            // A grudge counts from the rival's side, so its losses are the player's wins and the
            // two are swapped here.
            var grudge = GrudgeOf(offer);
            (wins, losses) = (grudge?.losses ?? 0, grudge?.wins ?? 0);
            return grudge is { raced: true } ? SideHistory.HeadToHead : SideHistory.Rematch;
        }
        RegularFor(offerId, out var regular, out int index);
        (wins, losses) = (regular?.wins ?? 0, regular?.losses ?? 0);
        if (regular == null) return SideHistory.None;
        // The home pass is tested before the slot, so a rival away from home is a visitor whatever
        // the slot.
        if (index / RegularsPerPass != SideState.PassOf(offer!.trackId)) return SideHistory.Visitor;
        if (IsFastest(index)) return SideHistory.FastestHere;
        return wins + losses > 0 ? SideHistory.HeadToHead : SideHistory.None;
    }

    static bool IsFastest(int index) => index % RegularsPerPass == FastestSlot;

    static bool RegularOnMap(int index) => Data.offers.Exists(offer => offer.regular == index);

    static bool EnsureRegulars(SideState state)
    {
        bool changed = Data.regulars.Count < RegularCount;
        while (Data.regulars.Count < RegularCount) Data.regulars.Add(new());
        for (int index = 0; index < RegularCount; index++)
        {
            Data.regulars[index] ??= new();
            // Offers refer to a regular by index alone. One who is on the map is left as he is, or
            // an open offer would suddenly have another driver or car. Retire runs before Meet, so
            // on an open pass the successor is ready in the same call.
            if (!RegularOnMap(index)) changed |= IsFastest(index) ? ChangeCar(index) : Retire(index);
            if (state.PassOpen(index / RegularsPerPass)) changed |= Meet(index, state.TopTier);
        }
        return changed;
    }

    static bool ChangeCar(int index)
    {
        var regular = Data.regulars[index];
        // A new car is due at every fourth win of the player: 7 wins give round 1, and 8 give
        // round 2. The round is stored before the car is generated, because GeneratedCarId reads
        // it. If no car comes back, the old one stays.
        int round = regular.wins / FastestNewCarWins;
        if (regular.carRound >= round) return false;
        regular.carRound = round;
        regular.carId = GeneratedCarId(index) ?? regular.carId;
        return true;
    }

    static bool Retire(int index)
    {
        if (Data.regulars[index].wins < RetireWins) return false;
        // The new record has seed 0, which is what lets Meet fill it.
        Data.regulars[index] = new() { generation = Data.regulars[index].generation + 1 };
        return true;
    }

    static bool Meet(int index, int topTier)
    {
        var regular = Data.regulars[index];
        if (regular.seed != 0) return false;
        // Slots run from 0 to 11, so stepping by 977 for each generation gives every slot and
        // generation a different number to mix. NonZero keeps the result apart from the mark for
        // an unmet rival. The tier has to be set before GeneratedCarId, which reads it.
        regular.seed = SideRng.NonZero(SideRng.Mix(Seed, index + regular.generation * 977 + 24301));
        regular.tier = IsFastest(index) ? topTier : Math.Max(topTier - 1, 1);
        regular.carId = GeneratedCarId(index);
        return true;
    }

    static string? GeneratedCarId(int index)
    {
        var regular = Data.regulars[index];
        float difficulty = RaceConfigFactory.TierDifficulty(regular.tier);
        return RivalGenerator.Create(RegularSeedKey(regular, index), regular.carRound, difficulty)?.Car?.Id;
    }

    static void CastRegular(SideWorkOffer offer, SideState state, ref SideRng dice)
    {
        // The offer's own tier is what the search aims at, and is replaced afterwards by that of
        // the rival found. With -1 it stays.
        offer.regular = PickRegular(SideState.PassOf(offer.trackId), offer.tier, state.TopTier, ref dice);
        if (offer.regular >= 0) offer.tier = EffectiveTier(offer.regular, state.TopTier);
    }

    static int EffectiveTier(int index, int topTier) => IsFastest(index) ? topTier : Math.Min(Data.regulars[index].tier, topTier);

    /// <summary>The free regular nearest to a tier, or -1. Word of a player who beat a pass's fastest brings visitors.</summary>
    static int PickRegular(int pass, int wantedTier, int topTier, ref SideRng dice)
    {
        if (pass is < 0 or >= RegularPasses) return -1;
        // Candidates must have been met, have a car, be off the map and not share a face with
        // anyone on this pass. The sort is stable, so of two equally near the lower index wins.
        int Nearest(Func<int, bool> eligible) => Enumerable.Range(0, RegularCount)
            .Where(index => eligible(index) && Data.regulars[index] is { seed: not 0, carId.Length: > 0 } regular && !RegularOnMap(index)
                && !FaceStandsOn(pass, RegularSeedKey(regular, index)))
            .OrderBy(index => Math.Abs(EffectiveTier(index, topTier) - wantedTier))
            .FirstOrDefault(-1);

        // The die is cast only once the fastest has been beaten, so that first win also shifts the
        // later draws from the same dice. If no visitor is free, the search goes on among the
        // locals.
        bool visit = Data.regulars[pass * RegularsPerPass + FastestSlot].wins > 0 && dice.Next(100) < VisitorShare;
        if (visit && Nearest(index => index / RegularsPerPass != pass && !IsFastest(index)) is >= 0 and var visitor) return visitor;
        bool fastestComes = Data.passWins[pass] >= WinsToMeetTheFastest || Data.passStreak[pass] >= StreakToMeetTheFastest;
        return Nearest(index => index / RegularsPerPass == pass && (fastestComes || !IsFastest(index)));
    }

    static void NoteRaceResult(SideWorkOffer offer, bool won)
    {
        NoteGrudgeResult(offer, won);
        // A repeated win on a finished offer earns nothing more, while a loss still counts and
        // ends the streak. The caller must therefore mark the offer done after this call, or the
        // first win would be lost.
        if (won && offer.done) return;
        if (!won) NoteGrudge(offer);
        if (SideState.PassOf(offer.trackId) is >= 0 and < RegularPasses and var pass)
        {
            Data.passStreak[pass] = won ? Data.passStreak[pass] + 1 : 0;
            if (won) Data.passWins[pass]++;
        }

        if (Data.regulars.ElementAtOrDefault(offer.regular) is not { } regular) return;
        if (won) regular.wins++;
        else regular.losses++;
        // Wins 2 and 4 each raise the rival by one tier, up to the player's top tier.
        if (won && regular.wins % 2 == 0) regular.tier = Math.Min(regular.tier + 1, TopTier);
    }
}
