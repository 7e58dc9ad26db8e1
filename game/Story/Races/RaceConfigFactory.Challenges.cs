using Vantor.AI;

namespace Vantor.Story;

// The races of the career's ladders.
public static partial class RaceConfigFactory
{
    public const int CareerTierCount = 10;

    const int MostChaseTargets = 3;
    const float ChaseDifficultyStep = 0.035f;

    public static float TierDifficulty(int tier) => RivalGenerator.CareerDifficulty01(tier, CareerTierCount);

    public static RaceConfig? FromCareerChallenge(CareerChallengeDefinition challenge)
    {
        if (challenge == null) return null;
        var config = new RaceConfig
        {
            CareerChallengeId = challenge.Id,
            IsCareerRun = true,
            CareerTier = challenge.Tier,
            Title = challenge.DisplayName,
            Mode = challenge.Mode,
            Track = challenge.Track,
            TrackStageId = challenge.TrackStageId,
            ReverseDirection = challenge.ReverseDirection,
            TimeOfDay = challenge.TimeOfDay,
            Weather = challenge.Weather,
            TargetScore = challenge.TargetScore,
            TargetTime = challenge.TargetTime,
            CashOverride = challenge.CashOverride,
            XpReward = challenge.XpReward,
        };
        string rung = Overtime.IsOffered(challenge) ? Overtime.DisplayName : $"STAGE {challenge.Tier}";
        config.Subtitle = Subtitle(config, $"{CareerChallenges.ModeDisplayName(config.Mode)} · {rung}");
        foreach (var rival in CareerRivals(challenge)) AddChallengeRival(config, rival);
        if (config.Mode == StoryRaceMode.Delivery) LendCustomerCar(config, challenge);
        if (config.Mode == StoryRaceMode.Chase) LineUpChase(config);
        ApplySideBySideGrid(config);
        return config;
    }

    /// <summary>A chase takes all its rivals, each a little harder; any other race only the first.</summary>
    public static IReadOnlyList<CareerRival> CareerRivals(CareerChallengeDefinition challenge)
    {
        List<CareerRival> rivals = [];
        foreach (var entry in challenge?.Rivals.Where(entry => entry?.Driver != null) ?? [])
        {
            int slot = rivals.Count;
            if (slot > 0 && challenge!.Mode != StoryRaceMode.Chase) break;
            string name = challenge!.Rivals.Count < 2 ? LocalRivalName : $"LOCAL {slot + 1:00}";
            float difficulty = Maths.Clamp01(TierDifficulty(challenge.Tier) + ChaseDifficultyStep * slot);
            var local = GeneratedLocal(challenge.Id, slot, difficulty, name);
            if ((local?.PreferredCar ?? CarOf(entry)) is { } car) rivals.Add(new(local ?? entry.Driver, car, name));
        }
        return rivals;
    }

    public static CareerRival CareerDeliveryCar(CareerChallengeDefinition challenge)
    {
        if (challenge?.Mode != StoryRaceMode.Delivery) return default;
        var model = DeliveryCarModel(challenge);
        var customer = GeneratedCustomer(challenge.Id + "/customer", TierDifficulty(challenge.Tier), CustomerCarName, model);
        return (customer?.PreferredCar ?? model) is { } car ? new(customer, car, CustomerCarName) : default;
    }

    public static IReadOnlyList<CareerRival> CareerPictureCars(CareerChallengeDefinition challenge)
    {
        if (challenge?.Mode != StoryRaceMode.Delivery) return CareerRivals(challenge!);
        return CareerDeliveryCar(challenge) is { Driver: not null } customer ? [customer] : [];
    }

    public static CarDefinition? DeliveryCarModel(CareerChallengeDefinition challenge) =>
        challenge == null ? null : challenge.DeliveryCar ?? DeliveryModels.For(challenge.Id);

    static void AddChallengeRival(RaceConfig config, CareerRival rival)
    {
        var face = DriverArtwork.UnknownFace(config.CareerChallengeId, config.Opponents.Count);
        var opponent = AddOpponent(config, rival.Driver, rival.Car);
        (opponent.DisplayName, opponent.UnknownFace) = (rival.SlotName, face);
        opponent.Difficulty = RaceDifficultyProfile.ForTier(TierDifficulty(config.CareerTier), RaceScriptShape.FrontRunner);
    }

    static void LendCustomerCar(RaceConfig config, CareerChallengeDefinition challenge)
    {
        (config.LoanerLoadout, config.LoanerCar, _) = CareerDeliveryCar(challenge);
        (config.StartsAtGarage, config.DamageLimit) = (true, challenge.DamageLimit);
    }

    static void LineUpChase(RaceConfig config)
    {
        (config.IsChase, config.UseFullLoop, config.StartLayout) = (true, true, RaceStartLayout.LeadFollow);
        config.ChaseTargetCount = Math.Min(config.Opponents.Count, MostChaseTargets);
        foreach (var (index, opponent) in config.Opponents.Index()) opponent.StartAhead = (index + 1) * DefaultLeadGap;
    }

    public readonly record struct CareerRival(BotDriverDefinition? Driver, CarDefinition Car, string SlotName);
}
