/*
 * Draws one offer for a pass, or null if nothing fits. DrawOne takes a new serial, seeds the dice
 * from it and weighs the modes; up to twelve tries then pick a kind and let TryDraw choose stage,
 * twist, finish and tier. The tries share one set of dice, passed by ref, so a failed try still
 * moves the throws of the next. Data.serial also names the offer and times the rest of a won
 * stage.
 */
namespace Vantor.Story;

// Draws one ordinary offer. The order in which the dice are thrown decides what a save is offered: keep it.
public static partial class SideWork
{
    const int TriesPerDraw = 12;
    const int TriesForAMissingMode = 4;
    const int TriesWithoutRepeats = 6;
    const int MaxPerMode = 3;
    const int WonStageRestDraws = 3;
    const int NarrowSpreadWins = 80;
    const int TierSpread = 3;
    const int CourseSeedStep = 7919;

    static SideWorkOffer? DrawOne(SideState state, int pass)
    {
        // The serial is used up even when no offer results, so the next draw gets other dice.
        int rotation = Data.serial++;
        var dice = new SideRng(SideRng.Mix(Seed, rotation * 97 + pass * 131 + 7));
        int[] modeWeights = [.. Enumerable.Range(0, ModeKinds.Length).Select(mode => ModeWeight(state, mode, pass))];
        if (modeWeights.Sum() == 0) return null;

        for (int attempt = 0; attempt < TriesPerDraw; attempt++)
        {
            // A mode missing from the board is taken without a throw for the mode; KindInMode may
            // still throw for the kind.
            int? missing = attempt < TriesForAMissingMode ? MissingMode(modeWeights, rotation + attempt) : null;
            var kind = KindInMode(state, missing ?? dice.Weighted(modeWeights), pass, ref dice);
            if (TryDraw(state, kind, pass, attempt, ref dice) is { } offer) return offer;
        }
        return null;
    }

    static SideWorkOffer? TryDraw(SideState state, SideWorkKind kind, int pass, int attempt, ref SideRng dice)
    {
        if (PickStage(state, kind, pass, ref dice) is not { } region || IsResting(region)) return null;
        var twist = PickTwist(kind, ref dice);
        if (!state.TryFinishFor(kind, region, out string? finishStageId)) return null;
        string lastWon = IsJob(kind) ? Data.lastJob : Data.lastRace;
        // The offer last won may come back from the seventh try on, so that a pass with few
        // choices is not left empty.
        if (attempt < TriesWithoutRepeats && Template(kind, region.TrackId, region.StageId, twist) == lastWon) return null;

        // With a top tier of 6, a job lands on 4, 5 or 6.
        int tier = IsJob(kind) ? Math.Max(state.TopTier - dice.Next(TierSpread), 1) : WantedTier(state);
        var grudge = kind == SideWorkKind.Sprint && attempt == 0 ? GrudgeFor(pass, ref dice) : null;
        if (grudge != null) tier = Math.Min(grudge.tier, state.TopTier);

        // A stranger's face follows from the number: those who look like somebody on the pass are passed over.
        if (!IsJob(kind))
            Data.serial += Enumerable.Range(0, TriesPerDraw).FirstOrDefault(step => !FaceStandsOn(pass, OrdinaryId(Data.serial + step)));
        // If all twelve numbers looked at have a face already on the pass, FirstOrDefault gives 0
        // and the current number is used anyway. The next DrawOne moves past it, so the id is not
        // given out twice.
        var offer = NewOffer(OrdinaryId(Data.serial), kind, region, finishStageId, twist, tier);
        (offer.grudge, offer.rivalKey) = (grudge != null, grudge?.rivalKey);
        if (!BuildOffer(offer, state, attempt + Data.serial * CourseSeedStep, ref dice)) return null;
        // Reset only once the offer is built, so a failed try does not cost the grudge its waiting
        // time.
        grudge?.wait = 0;
        return offer;
    }

    static string OrdinaryId(int serial) => $"{IdPrefix}{serial:00000}";

    static List<SideWorkOffer> OffersOfMode(int mode) => [.. OrdinaryOffers.Where(offer => ModeOf(offer.Kind) == mode)];

    static int ModeWeight(SideState state, int mode, int pass)
    {
        var standing = OffersOfMode(mode);
        if (standing.Count >= MaxPerMode || standing.Exists(offer => SideState.PassOf(offer.trackId) == pass)) return 0;
        // One kind legal on this pass is enough to count the mode. The sum then takes in kinds
        // available on any open pass, while KindInMode weighs just those legal here.
        return ModeKinds[mode].Any(kind => state.KindLegalOnPass(kind, pass)) ? ModeKinds[mode].Sum(kind => KindWeight(state, kind)) : 0;
    }

    /// <summary>
    /// The first arm must stay first: it guarantees that the kind itself is counted in the last
    /// arm, so the divisor is at least 1. Two available jobs get 15 each, a single one 30.
    /// </summary>
    static int KindWeight(SideState state, SideWorkKind kind) => kind switch
    {
        _ when !state.KindAvailable(kind) => 0,
        SideWorkKind.Sprint => 25,
        SideWorkKind.Chase => 15,
        SideWorkKind.DriftBattle => 20,
        SideWorkKind.Delivery => 40,
        _ => 30 / ModeKinds[ModeOf(kind)].Count(state.KindAvailable),    // a truck's two jobs share one weight
    };

    /// <summary>A mode that is nowhere on the board. Each draw starts looking at another one.</summary>
    static int? MissingMode(int[] modeWeights, int rotation)
    {
        for (int step = 0; step < modeWeights.Length; step++)
        {
            // With four modes and rotation 5, the search runs 1, 2, 3, 0.
            int mode = Maths.Wrap(rotation + step, modeWeights.Length);
            if (modeWeights[mode] > 0 && OffersOfMode(mode).Count == 0) return mode;
        }
        return null;
    }

    static SideWorkKind KindInMode(SideState state, int mode, int pass, ref SideRng dice)
    {
        int[] weights = [.. ModeKinds[mode].Select(kind => state.KindLegalOnPass(kind, pass) ? KindWeight(state, kind) : 0)];
        return ModeKinds[mode][weights.Sum() > 0 ? dice.Weighted(weights) : 0];
    }

    static MapRegion? PickStage(SideState state, SideWorkKind kind, int pass, ref SideRng dice)
    {
        int Pins(MapRegion region) => SectionPins(region.TrackId, region.StageId);
        MapRegion[] candidates = [.. state.OpenRegionsOf(pass).Where(region => state.Allows(kind, region) && Pins(region) < PerSectionCap)];
        if (candidates.Length == 0) return null;
        // The newest region weighs 6 while empty and 3 with pins; another weighs 2 or 1.
        int[] weights = [.. candidates.Select(region => (region == state.NewestRegion ? 3 : 1) * (Pins(region) == 0 ? 2 : 1))];
        return candidates[dice.Weighted(weights)];
    }

    /// <summary>
    /// After a win at serial 40 the stage rests through 43 and is free at 44. Numbers skipped over
    /// for their faces shorten the rest too.
    /// </summary>
    static bool IsResting(MapRegion region) => region.StageId == Data.lastWonStage && Data.serial - Data.lastWonSerial <= WonStageRestDraws;

    /// <summary>
    /// A kind that cannot be reversed rolls from 35 up, which leaves out the first arm and still
    /// takes one throw.
    /// </summary>
    static SideTwist PickTwist(SideWorkKind kind, ref SideRng dice) => (CanReverse(kind) ? dice.Next(100) : 35 + dice.Next(65)) switch
    {
        < 35 => SideTwist.Reverse,
        < 50 => SideTwist.Rain,
        < 65 => SideTwist.Night,
        < 75 => SideTwist.Sunset,
        _ => SideTwist.Plain,
    };

    /// <summary>Spreads the races over the top tier and the two below it, the easiest first.</summary>
    static int WantedTier(SideState state)
    {
        bool narrow = state.TopTier >= RaceConfigFactory.CareerTierCount && Data.postSeasonWins >= NarrowSpreadWins;
        // With top tier 6 and a race standing at 4, the answer is 5. When 4, 5 and 6 are all
        // taken, the serial picks: 41 leaves remainder 2 and gives 4.
        int below = narrow ? 1 : TierSpread - 1;
        while (below >= 0 && OrdinaryOffers.Any(offer => !offer.IsJob && offer.tier == state.TopTier - below)) below--;
        return Math.Max(state.TopTier - (below < 0 ? Data.serial % TierSpread : below), 1);
    }
}
