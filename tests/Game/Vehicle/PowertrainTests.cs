/*
 * Checks gears, engine speed, braking, launches and upgrades through the car's public readings.
 * Most tests place a car on a straight, drive it long enough to reach a known state, and then
 * watch for steps, stutter or limits. Direct inputs such as SetDriveInputs and SetGear are renewed
 * in the Drive callback to hold them. The upgrade tests gather several figures at once and compare
 * them with those of the stock car.
 */
using Vantor.Race;
using Vantor.Story;
using Vantor.Vehicle;

namespace Vantor.Tests.Vehicle;

public sealed class PowertrainTests : DrivingTest
{
    [Fact]
    public void ACarWithoutADefinitionHasSixGearsAndOneWithAListItsOwn()
    {
        var car = CarRig.SpawnBare();
        // Gears count from 1, so 0 and 7 lie outside the range. Without a definition they give 0;
        // with a list of five gears they give 3.5 and 0.8.
        Assert.Equal((6, 0f, 0f), (car.GearCount, car.GetGearRatio(0), car.GetGearRatio(7)));

        car.ApplyDefinition(Ordinary());
        Assert.Equal((5, 3.5f, 0.8f), (car.GearCount, car.GetGearRatio(0), car.GetGearRatio(7)));
        Assert.Equal(7700f, car.UpshiftRpm);
        Assert.Equal(300f, car.TargetSpeed * 3.6f, 1);
        // A round trip: the top speed of a gear, turned back into engine speed in that gear, must
        // come to the redline.
        Assert.Equal(car.RedlineRpm, car.GetCoupledRpmForGear(3, car.GetGearTopSpeed(3)), 1f);
        Assert.Equal(1.21f, car.FactoryPowerNormalization, 3);
    }

    [Theory]
    [InlineData(DrivetrainLayout.FWD)]
    [InlineData(DrivetrainLayout.RWD)]
    [InlineData(DrivetrainLayout.AWD)]
    public void LeftAloneACarRunsStraightUpThroughItsGears(DrivetrainLayout layout)
    {
        var car = Place(Straight(), definition: Ordinary(layout));
        int gear = 1;
        Drive(15f, () =>
        {
            // The bound moves along with the gear, so from one callback to the next it may stay or
            // rise by one, but not drop or skip.
            Assert.InRange(car.Gear, gear, gear + 1);
            gear = car.Gear;
        });
        Assert.True(gear >= 3);
        Assert.InRange(car.ActualSpeed, 35f, car.MaxSpeed + 0.1f);
        Assert.Equal(0f, car.LateralOffset, 0.05f);
    }

    [Fact]
    public void ACarThatALessonTakesBackDrivesOnInItsGear()
    {
        var car = Place(Straight());
        Drive(8f);
        (int gear, float rpm) = (car.Gear, car.Rpm);
        // Gear and engine speed were noted before the warp, and the speed is handed on, so a
        // restart from first gear would show at once.
        car.WarpTo(100f, car.ActualSpeed);
        Drive(0.3f, () => Assert.Equal(gear, car.Gear));
        Assert.Equal(rpm, car.Rpm, 300f);
    }

    [Fact]
    public void ACarThatIsSetDownAtSpeedStaysInItsGear()
    {
        var car = Place(Straight(), speed: 30f);
        int gear = car.Gear;
        Drive(0.3f, () => Assert.Equal(gear, car.Gear));
    }

    [Fact]
    public void BrakingCutsTheDriveShiftsDownAndEndsAtTheLeastRaceSpeed()
    {
        var car = Place(Straight());
        Drive(8f);
        Drive(0.5f, () => car.SetDriveInputs(1f, 1f));
        // The brake cuts the drive that reaches the car, while the driver's command still stands
        // at full.
        Assert.Equal((0f, 1f), (car.AcceleratorInput, car.AcceleratorCommand));
        Assert.InRange(car.AppliedBrakeAcceleration, 8f, 20f);
        Assert.True(car.ShouldShowBrakeLights);

        Drive(5f, () => car.SetDriveInputs(1f, 1f));
        // Even under full braking the car keeps 15 km/h, about 4.2 m/s, and does not stop.
        Assert.Equal(15f, car.ActualSpeed * 3.6f, 0.1f);
        Assert.Equal(1, car.Gear);
    }

    [Fact]
    public void AnEngineDoesNotStutterWhileItsDriverFeelsForTheBrake()
    {
        var car = Place(Straight(), speed: 30f);
        int step = 0;
        // The brake is tapped at every fourth callback and free for the three between. The heard
        // pedal must stay shut across those gaps, and opens again only some time after the last
        // tap.
        Drive(1f, () => car.SetDriveInputs(1f, step++ % 4 == 0 ? 0.5f : 0f));
        Drive(0.1f, () => Assert.Equal(0f, car.HeardPedal01));
        Drive(0.2f);
        Assert.Equal(1f, car.HeardPedal01);
    }

    [Fact]
    public void AnEngineDoesNotStutterWhileTheCarBrakesItselfThroughALongBend()
    {
        var car = Place(new TestRoad().Straight(200f).Bend(70f, 200f).Straight(300f).Spawn(), speed: 40f);
        car.Node.Add(new SimpleDriver { pace = SimpleDriver.FlatOut });
        int shut = 0;
        float before = 1f;
        Drive(10f, () =>
        {
            // Counts the falls through one half, not the time spent below it: 1, 0.4, 0.3, 0.8 is
            // one. The start value of 1 lets a closed first sample count too.
            if (car.HeardPedal01 < 0.5f && before >= 0.5f) shut++;
            before = car.HeardPedal01;
        });
        Assert.Equal(1, shut);
    }

    [Fact]
    public void AGearHeldAtTheRedlineBouncesOffTheLimiter()
    {
        var car = Place(Straight());
        // The gear is set again at every callback, or the gearbox would shift up before the
        // limiter is reached.
        Drive(8f, () => car.SetGear(1));
        var revs = new List<float>();
        Drive(1f, () =>
        {
            car.SetGear(1);
            revs.Add(car.Rpm);
        });
        Assert.InRange(revs.Max(), 7820f, 8000f);
        // The revs must visibly bounce, yet by no more than 6 percent of 7100, which is 426.
        Assert.InRange(revs.Max() - revs.Min(), 20f, 0.06f * 7100f);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void OnlyACountdownGivesALaunch(bool countdown)
    {
        // The manager is disabled and only lends its countdown flag, so it does not run a race of
        // its own.
        new Node("Race").Add(new GameManager { Enabled = false, CountdownActive = countdown });
        var car = Place(Straight());
        car.SetFrozen(true);
        float highest = 0f;
        Drive(3f, () => highest = MathF.Max(highest, car.Rpm));
        car.SetFrozen(false);
        // At 0.48 s the burnout is still at its full value; after 0.7 s more it must be over.
        Drive(0.48f);
        Assert.Equal(countdown, highest > Maths.Lerp(car.IdleRpm, car.RedlineRpm, 0.5f));
        Assert.Equal(countdown ? 1f : 0f, car.Burnout01);
        Assert.Equal(countdown, car.ActualSpeed > 5.5f);

        Drive(0.7f);
        Assert.Equal(0f, car.Burnout01);
    }

    [Fact]
    public void ACarThatHasRolledToItsSlotLetsItsRevsFallEvenly()
    {
        new Node("Race").Add(new GameManager { Enabled = false, CountdownActive = true });
        var car = Place(Straight());
        Drive(1f, () => car.SetCinematicDrive(speedMs: 9f, throttle01: 0f));
        // The car is frozen before the scripted drive is cleared, so it is not free to drive in
        // between.
        car.SetFrozen(true);
        car.ClearCinematicDrive();
        float rolling = car.Rpm;
        Drive(Time.Step);
        // One step may take at most 30 percent of the revs, which rules out a sudden drop.
        Assert.InRange(car.Rpm, 0.7f * rolling, rolling);
    }

    [Fact]
    public void AFullBuildIsStrongerInEveryWayAndRainTakesGrip()
    {
        var definition = ContentRegistry.GetCarById("Citizen");
        var car = Place(Straight(), definition: definition);
        // Power, lateral grip, braking and drift angle in a fixed order, so that arrays can be
        // compared pair by pair and index 1 is the lateral grip.
        float[] Figures() =>
            [car.MaxDriveAcceleration, car.CalculateSharedLateralCapacity(), car.CalculatePaceBrakeAuthority(), car.MaximumDriftAngle];
        float[] stock = Figures();
        Assert.False(car.HasNitro);

        car.ApplyUpgrades(CarUpgradePlan.For(definition).FullBuild());
        Assert.All(stock.Zip(Figures()), pair => Assert.True(pair.Second > pair.First));
        Assert.Equal((4, 60f), (car.NitroUpgradeStage, car.VisualSteeringLock));

        car.ApplyDefinition(definition);
        // Applying the definition again takes the upgrades off, and the figures must match
        // exactly.
        Assert.Equal(stock, Figures());
        car.SetWetness(1f);
        Assert.Equal(0.83f * stock[1], car.CalculateSharedLateralCapacity(), 3);
    }

    /// <summary>
    /// A neutral response of 1 and no build leave the factory's 0.2 s unchanged, while a full build
    /// brings even 0.6 s down to 0.05 s.
    /// </summary>
    [Theory]
    [InlineData(0.2f, 1f, 0f, 0.2f)]
    [InlineData(0.2f, 2f, 0.5f, 0.0875f)]
    [InlineData(0.6f, 1f, 1f, 0.05f)]
    public void ABuildShortensTheShift(float factory, float response, float build, float seconds) =>
        Assert.Equal(seconds, CarController_V2.CalculateShiftDuration(factory, response, build), 4);

    [Fact]
    public void AStatMovesTheCarExactlyWhenItStandsForOneOfItsTunings()
    {
        var car = Place(Straight());
        (float, float, float, float, float) FiguresWith(params VehicleUpgradeModifier[] modifiers)
        {
            car.ApplyUpgrades([new VehicleUpgradeDefinition { id = "part", modifiers = [.. modifiers] }]);
            var (steering, speeds) = (car.CapturePredictionParameters(50f), car.CreateTrackSpeedVehicleModel());
            return (car.PowerTuneMultiplier, steering.Rotation, steering.Handling, steering.SteeringResponse, speeds.automaticBrakeResponse);
        }

        var stock = FiguresWith();
        foreach (var stat in Enum.GetValues<VehicleUpgradeStat>())
        {
            bool bound = VehicleUpgradeStatBindings.GetBinding(stat) != VehicleUpgradeRuntimeBinding.UpgradeSystemOnly;
            // Works both ways: a bound stat must change at least one figure, and one used only by
            // the upgrade system must change none.
            Assert.True(bound == (FiguresWith(new VehicleUpgradeModifier(stat, 10f)) != stock), $"{stat}");
        }
    }
}
