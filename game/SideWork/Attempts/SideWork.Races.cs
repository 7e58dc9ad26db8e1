/*
 * Turns an offer into the RaceConfig for its run. BuildConfig picks a builder by the offer's kind,
 * then adds the offer's identity and the help earned by past losses, and applies the delivery
 * clock rule last. A builder returns null when the offer can no longer be run as stored, and
 * BuildConfig passes that on. The rivals' number and seeds come from the offer id, so building the
 * same offer again asks for the same ones.
 */
namespace Vantor.Story;

// Turns an offer into its run.
public static partial class SideWork
{
    const float LadderStep = 0.08f;
    const int LadderRivals = 3;
    const float LocalScoreSkill = 0.7f;

    public static RaceConfig? BuildConfig(MapEventDefinition pin)
    {
        if (pin == null || Offer(pin.Id) is not { } offer) return null;
        int assist = AssistTierForLosses(offer.losses);
        // Both one-way jobs start from the config of the matching story job and are then moved to
        // their own course. Sprints, chases, deliveries and drift battles take the last arm.
        var config = offer.Kind switch
        {
            SideWorkKind.Collect => MapCareerEvents.BuildCollectCourse(pin),
            SideWorkKind.PartsRun => MapCareerEvents.BuildPartsRunCourse(pin),
            SideWorkKind.CarPickup => BuildOneWayJob(MapCareerEvents.BuildCollectCourse(pin)!, offer, assist),
            SideWorkKind.PartsDelivery => BuildOneWayJob(MapCareerEvents.BuildPartsRunCourse(pin)!, offer, assist),
            _ => BuildRace(pin, offer, assist),
        };
        if (config == null) return null;
        (config.SideOfferId, config.SideKind, config.Title) = (offer.id, offer.Kind, pin.Title);
        (config.AssistTier, config.SupportLevel, config.AttemptIndex) = (assist, PlayerSupport.EventLevelFor(offer.losses), offer.losses);
        // ResistanceOf is given the config, so the assist tier and support level are filled in
        // before this call. Dividing by a value below 1 loosens both limits: at 0.8, a 100 s clock
        // becomes 125 s.
        float resistance = PlayerSupport.ResistanceOf(config);
        (config.JobClockSeconds, config.DamageLimit) = (config.JobClockSeconds / resistance, config.DamageLimit / resistance);
        return config.ApplyDeliveryClockRule();
    }

    public static int AssistTierForLosses(int losses) => PlayerSupport.AssistTierFor(losses);

    /// <summary>In a ladder the rivals come one by one, each harder than the last; otherwise they run as a pack.</summary>
    public static bool ChaseIsLadder(string offerId) => SideRng.StableHash(offerId) % 3 != 0;

    /// <summary>
    /// The division by 3 drops the remainder that ChaseIsLadder has used, so the size does not hang
    /// on that choice. Hash 6 gives a pack of 2 and hash 9 a pack of 3, while hash 7 is a ladder
    /// and never needs a size.
    /// </summary>
    public static int PackSize(string offerId) => 2 + SideRng.StableHash(offerId) / 3 % 2;

    static RaceConfig? BuildRace(MapEventDefinition pin, SideWorkOffer offer, int assist)
    {
        if (offer.Track is not { } track) return null;
        float difficulty = Maths.Clamp01(pin.Difficulty01);
        var config = new RaceConfig
        {
            MapEventId = offer.id,
            Track = track,
            Subtitle = track.DisplayName,
            TrackStageId = offer.stageId,
            FinishAtEndOf = offer.finishStageId,
            TimeOfDay = pin.Time,
            Weather = pin.Weather,
        };
        return offer.Kind switch
        {
            SideWorkKind.Sprint => BuildSprint(config, offer, difficulty, assist),
            SideWorkKind.Chase => BuildChase(config, offer, difficulty),
            SideWorkKind.Delivery => BuildDelivery(config, offer, difficulty, assist),
            SideWorkKind.DriftBattle => BuildDriftBattle(config, offer, difficulty),
            _ => null,
        };
    }

    static RaceConfig BuildSprint(RaceConfig config, SideWorkOffer offer, float difficulty, int assist)
    {
        // Adds a known rival in his own car. It returns false with the config untouched when the
        // car or the driver cannot be had, so the caller can try the next source.
        bool AddReturning(string seedKey, string? carId, BotRaceArc arc)
        {
            if (ContentRegistry.GetCarById(carId) is not { } car) return false;
            // Tier and assist are part of the key, so a driver made for one strength is not taken
            // for another.
            string cacheKey = $"{seedKey}.t{offer.tier}.a{assist}";
            var driver = RaceConfigFactory.GeneratedRegular(seedKey, cacheKey, difficulty, RaceConfigFactory.LocalRivalName, car, arc);
            if (driver != null) MapCareerEvents.AddStranger(config, driver, car, seedKey);
            return driver != null;
        }

        config.ReverseDirection = offer.reverse;
        // A regular comes first, then the rival of a grudge, and a local fills the place if
        // neither can be added.
        if (RegularFor(offer.id, out var regular, out int index)
            && AddReturning(RegularSeedKey(regular, index), regular.carId, RegularArc(index))) return config;
        if (GrudgeOf(offer) is { } grudge && AddReturning(grudge.rivalKey, grudge.carId, (BotRaceArc)grudge.arc)) return config;
        MapCareerEvents.AddLocal(config, offer.id, difficulty);
        return config;
    }

    static RaceConfig? BuildChase(RaceConfig config, SideWorkOffer offer, float difficulty)
    {
        // The stored start and finish must still agree with the chase route table.
        if (!ChaseRoutes.Matches(offer.trackId, offer.stageId, offer.finishStageId)) return null;
        bool ladder = ChaseIsLadder(offer.id);
        (config.Mode, config.IsChase, config.StartLayout) = (StoryRaceMode.Chase, true, RaceStartLayout.LeadFollow);
        (config.ChaseTargetCount, config.ChaseRivalsTogether) = (ladder ? LadderRivals : PackSize(offer.id), !ladder);
        for (int slot = 0; slot < config.ChaseTargetCount; slot++)
        {
            // In a ladder at difficulty 0.5 the rivals get 0.5, 0.58 and 0.66, capped at 1. A pack
            // shares one difficulty.
            float harder = ladder ? LadderStep * slot : 0;
            MapCareerEvents.AddLocal(config, MapCareerEvents.PackKey(offer.id, slot), Maths.Clamp01(difficulty + harder));
        }
        foreach (var rival in config.Opponents) rival.StartAhead = RaceConfigFactory.DefaultLeadGap;
        // AddLocal may leave a slot empty, and a chase short of its target count is not offered.
        return config.Opponents.Count < config.ChaseTargetCount ? null : config;
    }

    static RaceConfig BuildDelivery(RaceConfig config, SideWorkOffer offer, float difficulty, int assist)
    {
        MapCareerEvents.BuildSideDelivery(config, offer.id, difficulty, assist);
        // A one-way course brings its own start and finish, so the garage start and the finish
        // stage are cleared. The offer's reverse flag counts only on the ordinary route.
        if (SideJobCourses.ApplyOneWay(config, offer)) (config.StartsAtGarage, config.FinishAtEndOf) = (false, null);
        else config.ReverseDirection = offer.reverse;
        return config;
    }

    static RaceConfig? BuildDriftBattle(RaceConfig config, SideWorkOffer offer, float difficulty)
    {
        if (!DriftStretchMatches(offer)) return null;
        MapCareerEvents.MakeOpenEnded(config);
        (config.IsDriftBattle, config.DriftSections) = (true, [offer.driftSection]);
        config.DriftRival = DriftLocal(offer.id, difficulty);
        return config.DriftRival == null ? null : config;
    }

    /// <summary>He drives as well as anybody, and a clean slide is to beat him all the same.</summary>
    public static BotDriverDefinition? DriftLocal(string offerId, float difficulty)
    {
        BotDriverDefinition? local = RaceConfigFactory.GeneratedLocal(offerId, 0, difficulty, RaceConfigFactory.LocalRivalName);
        // The score skill is the same at any difficulty. With no driver the assignment does
        // nothing, and the null makes BuildDriftBattle give up.
        local?.scoreSkill = LocalScoreSkill;
        return local;
    }
}
