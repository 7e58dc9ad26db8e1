/*
 * Finds a place and a car for the next rival and puts him on the road. SpawnNextRival opens his
 * road and tries once; on failure it sets SpawnPending and a retry time. TrySpawnRival picks a
 * distance that is out of sight and free, then prefers a roster car to a newly made one. SendOut
 * launches it, and PrepareRival sets the gap and the duel budget. CleanupAllRivals releases the
 * cars from wherever they are held.
 */
using Vantor.AI;
using Vantor.Story;

namespace Vantor.Race;

// Who comes next, and where they can appear unseen.
public sealed partial class ChaseSessionDirector
{
    /// <summary>
    /// Both loop shares stay below one half, because a car farther round would count as being
    /// behind the player.
    /// </summary>
    const float SpawnRetrySeconds = 0.25f, SpawnClearance = 24f, NearestLoopShare = 0.4f, FarthestLoopShare = 0.48f;

    /// <summary>
    /// Whoever has been alone on a straight road for so long meets the next rival in sight, so far off that nobody sees him appear.
    /// </summary>
    const float PatienceSeconds = 6f, FarthestSeen = 200f;

    const int SpawnCandidates = 8, TemplateStride = 37, CareerLevels = 10;

    /// <summary>
    /// A finite chase's rivals, made before the start so that none is loaded under way. A slot is emptied when it is used.
    /// </summary>
    ChaseCar[] roster = [];
    RaceDifficultyProfile rivalProfile;
    float searchedSince, nextSpawnRetryAt;
    int lastCarIndex = -1;

    public bool SpawnPending { get; private set; }
    public bool WaitingForSpeed => State == ChaseState.SessionStarting && player.IsAlive() && !IsFastEnough;

    bool IsFastEnough => player.ActualSpeed >= settings.minimumPlayerSpeedForSpawn;
    bool LeadsPack => PackMode && RivalNumber == 1;

    /// <summary>
    /// Null in an endless chase, and also for a number beyond the list.
    /// </summary>
    static RaceOpponent? OpponentFor(int rivalNumber) => Config.IsFiniteChase ? Config.Opponents.ElementAtOrDefault(rivalNumber - 1) : null;

    void BuildRoster()
    {
        roster = new ChaseCar[Config.IsFiniteChase ? Math.Min(Config.ChaseTargetCount, Config.Opponents.Count) : 0];
        for (int number = 1; number <= roster.Length; number++)
        {
            RaceOpponent? opponent = OpponentFor(number);
            // Spreads the waiting cars evenly: three of them stand a quarter, a half and three
            // quarters of the loop past the start.
            float distance = Wrap(road.RaceStartDistance + road.SplineLength * number / (roster.Length + 1));
            ChaseCar? waiting = roster[number - 1] = ChaseCar.Spawn(opponent?.Driver, opponent?.Car, number, distance, ProfileFor(number))!;
            waiting?.Pooled = true;
            waiting?.Park();
        }
    }

    /// <summary>Under the cover, as <see cref="RaceSession.ReadyCars"/>: the rivals that wait are not in the field yet.</summary>
    public void ReadyRoster()
    {
        // Only the read matters here; its result is thrown away. Empty slots and dead cars are
        // skipped.
        foreach (ChaseCar waiting in roster) _ = waiting?.Car.OrNull()?.AdaptiveTrackSpeedProfile;
    }

    /// <summary>Tried again until he finds a hidden place. His road begins where he does, so it moves on with the player until then.</summary>
    void SpawnNextRival()
    {
        OpenRoadWindow();
        // Set on the first try only. Retries find SpawnPending already true, so the patience runs
        // from the start of the search.
        if (!SpawnPending) searchedSince = Time.UnscaledNow;
        SpawnPending = !TrySpawnRival();
        if (!SpawnPending) return;
        nextSpawnRetryAt = Time.UnscaledNow + SpawnRetrySeconds;
        // Reached only on failure; after a success SendOut has already set the approach state.
        State = RivalNumber < 2 ? ChaseState.SessionStarting : ChaseState.TransitionToNextRival;
    }

    bool TrySpawnRival()
    {
        if (!player.IsAlive() || !road.IsAlive() || !IsFastEnough || !TryChooseSpawnDistance(out float distance)) return false;
        RaceOpponent? authored = OpponentFor(RivalNumber);
        // The fallbacks run only if the roster has no usable car, so ChooseRivalCar does not move
        // lastCarIndex for a car that is not needed. If Spawn gives null, the search stays
        // pending.
        ChaseCar? next = TakeFromRoster(RivalNumber) ?? ChaseCar.Spawn(
            authored?.Driver ?? ChooseDriverTemplate(), authored?.Car ?? ChooseRivalCar(), RivalNumber, distance, ProfileFor(RivalNumber));
        if (next != null) SendOut(next, distance);
        return next != null;
    }

    internal void SendOut(ChaseCar next, float distance)
    {
        // The launch comes first, because PrepareRival measures the gap from where the car now is.
        next.Launch(RivalNumber, distance, player.ActualSpeed, settings.rendezvousCapResponse);
        PrepareRival(next);
        if (LeadsPack) SpawnPack(distance);
        SetRivalPower(1f);
        (SpawnPending, State) = (false, ChaseState.RivalApproach);
    }

    void PrepareRival(ChaseCar next)
    {
        (rival, rivalProfile) = (next, ProfileFor(RivalNumber));
        LogicalGap = MathF.Max(0f, Gap(player, next.Car));
        float[] ladder = settings.ladderBudgetScale;
        // Rivals beyond the end of the ladder use its last step: with 1, 2 and 3.5, the fifth
        // rival gets 3.5 times the budget. A pack always uses 1.
        float scale = PackMode || ladder is not { Length: > 0 } ? 1f : ladder[Math.Min(RivalNumber, ladder.Length) - 1];
        Duel.Reset(rivalProfile.duelBudgetSeconds * scale, rivalProfile);
    }

    ChaseCar? TakeFromRoster(int rivalNumber)
    {
        if (roster.ElementAtOrDefault(rivalNumber - 1) is not { Usable: true } waiting) return null;
        // Emptying the slot hands the car to the caller, so that cleanup does not meet it twice.
        roster[rivalNumber - 1] = null!;
        return waiting;
    }

    bool TryChooseSpawnDistance(out float distance)
    {
        // On a long loop the defaults give 110 to 220 m. On a 200 m loop the shares take over and
        // give 80 to 96 m.
        float near = MathF.Min(settings.spawnAheadMinimum, NearestLoopShare * road.SplineLength);
        float far = MathF.Min(MathF.Max(settings.spawnAheadMaximum, near), FarthestLoopShare * road.SplineLength);
        bool withPack = LeadsPack && roster.Length > 0;
        for (int i = 0; i < SpawnCandidates; i++)
        {
            float share = i / (SpawnCandidates - 1f);
            // A lone rival is tried from far to near, by default at 220 m, then about 204 m, down
            // to 110 m. A pack starts near, as its other cars need the road beyond.
            distance = Wrap(player.RoadDistance + Maths.Lerp(near, far, withPack ? share : 1f - share));
            // The pack's last car must be hidden too; with three cars and a gap of 100 m it is 200
            // m past the first.
            bool tailHidden = !withPack || IsHidden(Wrap(distance + settings.packGap * (roster.Length - 1)));
            if (tailHidden && IsHidden(distance) && IsFree(distance)) return true;
        }
        distance = 0f;
        return false;
    }

    /// <summary>
    /// A distance for which the road yields no point counts as not hidden, so it is never chosen.
    /// </summary>
    bool IsHidden(float distance) => road.GetPointAtDistance(distance, out Vector3 point, out _, out _) && !IsVisible(point);

    bool IsVisible(Vector3 point)
    {
        if (Camera.Main is not { IsRunning: true } camera) return false;
        Vector3 seen = camera.WorldToViewport(point);
        float reach = 0.5f + settings.spawnViewportMargin;
        // Once the patience is used up, a point at a depth of 200 m or more counts as unseen even
        // when it is on screen.
        float sight = Time.UnscaledNow - searchedSince < PatienceSeconds ? float.PositiveInfinity : FarthestSeen;
        // A margin of 0.15 widens the view to between -0.15 and 1.15 on both axes. Points behind
        // the camera are unseen.
        return seen.Z > 0f && seen.Z < sight && MathF.Abs(seen.X - 0.5f) <= reach && MathF.Abs(seen.Y - 0.5f) <= reach;
    }

    bool IsFree(float distance) => !RaceSession.Instance.Entrants.Any(entrant =>
        entrant.Car.IsAlive() && MathF.Abs(road.SignedDistanceDelta(entrant.Car.RoadDistance, distance)) < SpawnClearance);

    // Without authored drivers the rivals are made up.
    BotDriverDefinition ChooseDriverTemplate()
    {
        if (ContentRegistry.BotDrivers is { Length: > 0 } drivers) return drivers[RivalNumber * TemplateStride % drivers.Length];
        var generated = new BotDriverDefinition();
        generated.ConfigureGeneratedRuntime(RivalGenerator.CreateFromSeed(RivalNumber, CareerDifficulty01(RivalNumber)));
        return generated;
    }

    CarDefinition? ChooseRivalCar()
    {
        List<CarDefinition> ranked = RaceConfigFactory.CarsByPerformance();
        if (ranked.Count == 0) return null;
        // The index is kept so that the next choice can avoid it. With ten cars and a pool of
        // three, rivals 7, 8 and 9 get indices 8, 7 and 9.
        lastCarIndex = ChaseProgression.CarIndex(settings, RivalNumber, ranked.Count, lastCarIndex);
        return ranked[lastCarIndex];
    }

    /// <summary>
    /// The opponent's own difficulty comes first, then the profile written for this rival with
    /// support applied, and last a tier worked out from the career ramp.
    /// </summary>
    RaceDifficultyProfile ProfileFor(int rivalNumber)
    {
        if (OpponentFor(rivalNumber) is { Difficulty: not null } opponent) return RaceDifficultyResolver.ForRacing(Config, opponent);
        RaceDifficultyProfile? authored = Config.IsFiniteChase ? RaceDifficultyResolver.ForChaseRival(Config, rivalNumber) : null;
        return authored?.WithSupport(Config.SupportLevel)
            ?? RaceDifficultyProfile.ForTier(CareerDifficulty01(rivalNumber), RaceScriptShape.None);
    }

    /// <summary>
    /// With three rivals per level, the first of level 2 is number 4 of 30, a share of 3/29 before
    /// the exponent. An endless chase reaches full difficulty at perfectAiAtRival.
    /// </summary>
    float CareerDifficulty01(int rivalNumber) => Config.IsFiniteChase
        ? ChaseProgression.CareerDifficulty01(Config.CareerTier, rivalNumber, Config.ChaseTargetCount, CareerLevels,
            settings.difficultyRampExponent)
        : ChaseProgression.Difficulty01(rivalNumber, settings.perfectAiAtRival, settings.difficultyRampExponent);

    void CleanupAllRivals()
    {
        if (catchDipActive) RestoreTimeScale();
        // A car moves from one holder to the next and is not left in both, so this releases it
        // once. Empty roster slots are null and skipped.
        foreach (ChaseCar car in (ChaseCar[])[rival, .. pack, .. fallingBack, .. parkedCaught, .. roster]) car?.Release();
        pack.Clear();
        fallingBack.Clear();
        parkedCaught.Clear();
        rival = null!;
        roster = [];
        SpawnPending = false;
        RivalPowerMultiplier = 1f;
        EscapeDanger = false;
    }
}
