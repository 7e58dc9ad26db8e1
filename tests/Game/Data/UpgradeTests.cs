/*
 * Covers car upgrades from the choice of parts to the ratings, the handling overlay and the
 * purchase. A plan made for a car names the part for each slot, level and induction path, and the
 * kits and builds tested here come from such plans. The first tests look at the points that parts
 * carry, the middle ones at what those points do to a car's figures. The last two go through the
 * performance store, where purchases, path and completed stage must agree and a failed transaction
 * must leave nothing behind.
 */
using Vantor.App;
using static Vantor.Data.CarPerformanceRatingKind;
using Stat = Vantor.Data.VehicleUpgradeStat;

namespace Vantor.Tests.Data;

public sealed class UpgradeTests : SceneTest
{
    static CarDefinition Car(string id) => ContentRegistry.GetCarById(id);

    /// <summary>
    /// The same slot and level lead to different parts by car and by path. Engine level 2 on the
    /// Citizen is valve springs when natural but a turbo conversion when turbo, while the Lissa
    /// gets a turbo upgrade there.
    /// </summary>
    [Theory]
    [InlineData("Citizen", UpgradeSlot.Engine, 2, InductionPath.Natural, "valve_springs_i")]
    [InlineData("Citizen", UpgradeSlot.Engine, 2, InductionPath.Turbo, "turbo_conversion_i")]
    [InlineData("Citizen", UpgradeSlot.Suspension, 3, InductionPath.Turbo, "front_subframe_reinforcement")]
    [InlineData("Lissa", UpgradeSlot.Engine, 2, InductionPath.Turbo, "small_turbo_upgrade_i")]
    [InlineData("TR86", UpgradeSlot.Drivetrain, 2, InductionPath.Natural, "one_way_lsd")]
    [InlineData("TRI-7", UpgradeSlot.Drivetrain, 3, InductionPath.Turbo, "two_way_lsd")]
    [InlineData("TRI-7", UpgradeSlot.Engine, 4, InductionPath.Turbo, "single_turbo_conversion")]
    [InlineData("GT4R", UpgradeSlot.Engine, 4, InductionPath.Turbo, "sequential_twin_turbo_control")]
    [InlineData("GT4R", UpgradeSlot.Drivetrain, 3, InductionPath.Turbo, "active_torque_split_ii")]
    public void ACarsTraitsPickItsParts(string car, UpgradeSlot slot, int level, InductionPath path, string part) =>
        Assert.Equal(part, CarUpgradePlan.For(Car(car)).Part(slot, level, path).Id);

    [Fact]
    public void AStageGainsEveryCarTheSameOnEveryPath()
    {
        var plans = ContentRegistry.Cars.Concat(Assets.LoadAll<CarDefinition>("Trucks")).Select(CarUpgradePlan.For).ToArray();
        foreach (var group in Enum.GetValues<CarUpgradePlan.StatGroup>())
        {
            for (int stage = 1; stage <= CarUpgradePlan.MaxStageIndex; stage++)
            {
                // One figure for each car and path: the points of that stage's kit, summed over
                // the stats of one group. The spread between largest and smallest must stay under
                // 0.01, so neither car nor path is worth more overall.
                var gains = plans.SelectMany(plan => Enum.GetValues<InductionPath>()
                    .Select(path => Points(plan.KitFor(stage, path), stat => CarUpgradePlan.GroupOf(stat) == group))).ToArray();
                Assert.True(gains.Max() - gains.Min() < 0.01f, $"{group} at stage {stage} runs from {gains.Min()} to {gains.Max()}");
            }
        }
    }

    [Theory]
    [InlineData(InductionPath.Natural, 0.5f)]
    [InlineData(InductionPath.Supercharger, 0.7f)]
    [InlineData(InductionPath.Turbo, 0.3f)]
    public void APathDecidesWhereThePowerLies(InductionPath path, float lowShare)
    {
        var part = CarUpgradePlan.For(Car("Akira")).Part(UpgradeSlot.Engine, 3, path);
        float power = Points([part], stat => CarUpgradePlan.GroupOf(stat) == CarUpgradePlan.StatGroup.Power);
        // The share is low-end points over all power points. At 0.3, a turbo part has 30% of its
        // power at the low end and the rest higher up.
        Assert.Equal(lowShare, Points([part], CarUpgradePlan.IsLowEnd) / power, 0.0001f);
    }

    [Fact]
    public void APackageIsScaledToItsTargetAndGainsTheEndThatItLacked()
    {
        // The base part brings 2 points of low-speed pull and the absorbed one 3 more, but neither
        // has any high-speed pull.
        var package = new CarUpgradePlan.Package(new() { description = "A.", modifiers = [new(Stat.LowSpeedPull, 2)] });
        package.Absorb(new() { displayName = "B", modifiers = [new(Stat.LowSpeedPull, 3), new(Stat.HeatResistance, 4)] });
        // The first target asks for 10 points of power and the low end takes 0.3 of it. The 5
        // points of low pull thus become 3, and 7 points of high pull are added. Heat resistance
        // stays at 4.
        var part = package.Build([10, 0, 0, 0], lowEndShare: 0.3f);
        Assert.Equal(
            [(Stat.LowSpeedPull, 3), (Stat.HighSpeedPull, 7), (Stat.HeatResistance, 4)],
            part.Modifiers.Select(modifier => (modifier.stat, Math.Round(modifier.percentagePoints, 3))));
        Assert.Equal("A.\nIncludes B.", part.Description);
    }

    // By hand: 7000 rpm through 0.8 and 4 on a 0.3 m wheel are 247.4 km/h; 210 hp and 230 Nm a tonne are a pull of 1.
    [Theory]
    [InlineData(Speed, 33.94f, Stat.MaximumSpeed, 2.8f)]
    [InlineData(Handling, 41.89f, Stat.CornerGrip, 2.2f)]
    [InlineData(Acceleration, 51.38f, Stat.ShiftSpeed, 1.2f)]
    [InlineData(Braking, 41.89f, Stat.BrakingPower, 5.5f)]
    public void RatingsFollowFromTheFiguresAndOnlyGainsCount(CarPerformanceRatingKind kind, float stock, Stat stat, float gain)
    {
        // Empty settings leave the defaults in force, so the expected ratings do not move when the
        // authored balance is tuned.
        WriteContent("PerformanceBalanceSettings.json", "{}");
        var car = new CarDefinition { enginePowerHp = 210, peakTorqueNm = 230, weightKg = 1000, redlineRpm = 7000 };
        (car.gearRatios, car.finalDriveRatio, car.drivenWheelRadiusM) = ([3, 0.8f], 4, 0.3f);
        float With(float points)
        {
            // The list holds the part twice with a null between, so a gap must be tolerated. The
            // gains in the rows above belong to this list, not to a single copy.
            var part = new VehicleUpgradeDefinition { id = "part", modifiers = [new(stat, points)] };
            return CarPerformanceRatings.Evaluate(car, kind, [part, null, part]);
        }
        // A part with -10 points leaves the rating at its stock value, since losses are ignored.
        Assert.Equal(stock, With(-10), 0.01f);
        Assert.Equal(stock + gain, With(10), 0.01f);
        // However large the gain, the rating stops at exactly 100.
        Assert.Equal(100, With(1000));
    }

    [Fact]
    public void EveryPartMovesAFigureThatThePlayerSees()
    {
        foreach (var car in ContentRegistry.Cars)
        {
            var plan = CarUpgradePlan.For(car);
            // Maintenance is appended by hand because it is held apart from the plan's other
            // parts.
            foreach (var part in plan.AllParts().Append(plan.Maintenance))
            {
                // Each part is rated alone against the bare car, and its best gain over all
                // ratings counts. One visible change is enough.
                float gain = Enum.GetValues<CarPerformanceRatingKind>()
                    .Max(kind => CarPerformanceRatings.Evaluate(car, kind, [part]) - CarPerformanceRatings.Evaluate(car, kind, []));
                Assert.True(gain >= 1f, $"{car.Id}: {part.Id} adds {gain:0.00}, which rounding may hide");
            }
        }
    }

    [Fact]
    public void TheOverlayMovesWithTheBuildWithinItsLimits()
    {
        // Both ends lie outside the limits on purpose: 0.5 is raised to 0.75 and 1.4 lowered to
        // 1.25. The id is in lower case to show that case does not matter.
        var overlay =
            new CarBalanceOverlaySettings { cars = [new() { carId = "tr86", stock = { drive = 0.5f }, fullSpec = { drive = 1.4f } }] };
        var plan = CarUpgradePlan.For(Car("TR86"));
        float DriveWith(IReadOnlyList<VehicleUpgradeDefinition> parts) =>
            overlay.Resolve("TR86", CarBalanceOverlaySettings.BuildProgress(plan.Car, parts)).drive;
        Assert.Equal(0.75f, DriveWith([]));
        // Stage 2 has 11 of the 21 parts, giving 0.75 + 0.5 × 11/21, about 1.012. The ends are
        // limited before blending; limiting only the result would give 0.5 + 0.9 × 11/21, about
        // 0.971.
        Assert.Equal(0.75f + 0.5f * 11 / 21, DriveWith(plan.InstalledAt(2)), 0.0001f);
        // Owning the parts of all paths at once counts as full progress and no more.
        Assert.Equal(1.25f, DriveWith([.. plan.AllParts()]));
        Assert.All(Enum.GetValues<InductionPath>(), path => Assert.Equal(1.25f, DriveWith(plan.FullBuild(path))));
    }

    [Fact]
    public void BuyingAKitCompletesItsStageAndTellsOnlyOnceItIsSaved()
    {
        var car = Car("Citizen");
        var kit = CarUpgradePlan.For(car).KitFor(1);
        List<string> signals = [];
        void Hear(TutorialSignal signal) => signals.Add(signal.Id);
        bool BuyKit(bool paid) => SaveCoordinator.Transact(SaveReason.PerformanceUpgrade, () =>
        {
            // The kit is bought twice over and in capitals, so repeats and letter case must not
            // lead to extra parts or signals.
            foreach (var part in kit.Concat(kit)) CarPerformanceStore.Purchase(car, part.Id.ToUpperInvariant());
            return paid;
        });

        // The handler is attached before the failed attempt, so a signal sent for a purchase that
        // is then undone would be recorded too.
        TutorialEventBus.Raised += Hear;
        BuyKit(paid: false);
        Assert.False(CarPerformanceStore.CanBuyLevel(car, 2));
        BuyKit(paid: true);
        TutorialEventBus.Raised -= Hear;

        // One signal for two attempts: the unpaid one is rolled back and must stay silent.
        Assert.Equal(["performance.stage_completed.1"], signals);
        Assert.Equal(kit, CarPerformanceStore.GetInstalled(car));
        // Levels open one at a time, so finishing stage 1 unlocks level 2 but not yet 3.
        Assert.Equal((true, false), (CarPerformanceStore.CanBuyLevel(car, 2), CarPerformanceStore.CanBuyLevel(car, 3)));
    }

    [Fact]
    public void ABuiltEngineChangesPathOnlyByConversionAndKeepsItsLevel()
    {
        var car = Car("Lissa");
        var plan = CarUpgradePlan.For(car);
        CarPerformanceStore.SetPurchased(car, plan.InstalledAt(3).Select(part => part.Id));
        // With engine parts already installed, choosing a path has no effect; the car stays on
        // turbo.
        CarPerformanceStore.ChoosePath(car, InductionPath.Supercharger);
        Assert.Equal(InductionPath.Turbo, CarPerformanceStore.GetPath(car));

        CarPerformanceStore.Convert(car, InductionPath.Supercharger);
        var installed = CarPerformanceStore.GetInstalled(car);
        // Compared as sets, since the order of installed parts after a conversion does not matter.
        Assert.Equal(plan.InstalledAt(3, InductionPath.Supercharger).ToHashSet(), [.. installed]);
        // The stage is asked for twice, from the store and from the installed list, and both must
        // still say 3.
        Assert.Equal((3, 3), (CarPerformanceStore.CompletedStage(car), CarPerformanceStore.CompletedStage(car, installed)));
        Assert.Equal(CarInductionType.Supercharged, plan.InductionOf(installed));
        Assert.False(CarPerformanceStore.IsPurchased(car, "large_turbo_upgrade_ii"));
    }

    /// <summary>
    /// The parts are resolved together once, and the points of the chosen stats are then added up
    /// from that one result.
    /// </summary>
    static float Points(IEnumerable<VehicleUpgradeDefinition> parts, Func<Stat, bool> counts) =>
        Enum.GetValues<Stat>().Where(counts).Sum(VehicleUpgradeResolver.Resolve(parts).GetPercentagePoints);
}
