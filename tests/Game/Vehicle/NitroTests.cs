/*
 * Checks the nitro bank and its shots on a bare controller, then their effect on driven cars, and
 * last the bonus display that reports what a drift earns. The bare tests call Step and EndStep by
 * hand, while the car tests let the simulation do the stepping. The display tests tick the feed
 * once before they report progress, because the feed learns of car and display only through Tick.
 */
using Vantor.Track;
using Vantor.UI.Hud;
using Vantor.Vehicle;

namespace Vantor.Tests.Vehicle;

public sealed class NitroTests : DrivingTest
{
    /// <summary>
    /// The bank is set last, after the race has begun, so a test starts from exactly the charge it
    /// names.
    /// </summary>
    static NitroController Racing(float bank)
    {
        var nitro = new NitroController();
        nitro.Configure(new NitroSettings(), stage: 2);
        nitro.BeginRace();
        nitro.SetBankCharge(bank);
        return nitro;
    }

    /// <summary>
    /// The definition goes in before its upgrades, and the nitro race begins after both. The car
    /// then holds a charge of 100, which is one shot, so the tests can fire without filling the
    /// bank.
    /// </summary>
    static CarController_V2 Tuned(RaceTrack road, float speed)
    {
        var definition = ContentRegistry.GetCarById("TR86");
        var car = Place(road, speed: speed, definition: definition);
        car.ApplyUpgrades(CarUpgradePlan.For(definition).InstalledAt(2));
        car.BeginNitroRace();
        return car;
    }

    /// <summary>
    /// A shot costs 100. A charge of 150 gives one shot and half of the next, 299.9995 counts as
    /// three whole shots in spite of the rounding gap, and 900 stops at three.
    /// </summary>
    [Theory]
    [InlineData(100f, 1, 0f)]
    [InlineData(150f, 1, 0.5f)]
    [InlineData(299.9995f, 3, 0f)]
    [InlineData(900f, 3, 0f)]
    public void TheBankCountsInShots(float bank, int ready, float partial) =>
        Assert.Equal((ready, partial), (Racing(bank).ReadyShots, Racing(bank).PartialShot01));

    [Fact]
    public void ShotsChainAndBurnOnWhileTheyMayNotPush()
    {
        var nitro = Racing(200f);
        var chained = new List<bool>();
        nitro.ShotFired += chained.Add;
        Assert.Equal([true, true, false], [nitro.TryActivate(), nitro.TryActivate(), nitro.TryActivate()]);
        // The event tells whether a shot was fired while another still burned: not so for the
        // first, so for the second. The refused third press raises no event.
        Assert.Equal([false, true], chained);

        nitro.Step(1f, clockRunning: false, driveAllowed: true, 0f);
        nitro.Step(1f, clockRunning: true, driveAllowed: false, 0f);
        // Two shots give four seconds. The step with the stopped clock costs nothing, the one
        // without drive costs a second without any push, so three remain.
        Assert.Equal((3f, 0f, true), (nitro.ActiveRemainingSeconds, nitro.Strength, nitro.IsSuspended));

        // Only three seconds are left for a step of four, so the strength is averaged to 3 / 4 =
        // 0.75. The shot counts as active until EndStep.
        nitro.Step(4f, clockRunning: true, driveAllowed: true, 1f);
        Assert.Equal((0.75f, 0.95f), (nitro.Strength, nitro.RedirectFraction));
        nitro.EndStep();
        Assert.False(nitro.Active);
        Assert.Equal((2, 1, 1), (nitro.Telemetry.shotsFired, nitro.Telemetry.chainedShots, nitro.Telemetry.rejectedPresses));
    }

    [Fact]
    public void EarningMindsTheBurningShotAndTheLockout()
    {
        var nitro = Racing(300f);
        nitro.TryActivate();
        nitro.Contact();
        Assert.Equal((0f, NitroBlockReason.Contact), (nitro.Earn(10f, NitroRewardSource.Other), nitro.BlockReason));

        // A second later the lockout from the contact is over and half of the two-second shot has
        // burned.
        nitro.Step(1f, true, true, 0f);
        // The bank holds 200 and the unburned half still counts as 50, so 50 fits below the limit
        // of 300 and the other 30 of the 80 overflow.
        Assert.Equal(50f, nitro.Earn(80f, NitroRewardSource.Other));
        Assert.Equal(30f, nitro.Telemetry.overflowCharge);
    }

    [Fact]
    public void AShotPushesAStraightRunningCarAhead()
    {
        var road = Straight();
        var (boosted, plain) = (Tuned(road, 25f), Tuned(road, 25f));
        Assert.True(boosted.TryActivateNitro());
        Drive(1f);
        Assert.Equal(14f, boosted.NitroForwardAcceleration, 1);
        // Together with the second before, this passes the two seconds that a shot lasts.
        Drive(1.1f);
        Assert.False(boosted.Nitro.Active);
        Assert.True(boosted.ActualSpeed > plain.ActualSpeed + 15f);
    }

    [Fact]
    public void ACarThatNitroPushesIntoABendLightsItsBrakeLampsOnceItSlowsDown()
    {
        var car = Tuned(new TestRoad().Straight(150f).Bend(25f, 90f).Spawn(), 35f);
        car.TryActivateNitro();
        float before = car.ActualSpeed;
        bool pushedAgainstBrake = false, braked = false;
        Drive(3f, () =>
        {
            bool gains = car.ActualSpeed > before;
            // The car still gains speed while its corner brake works, so the push is the stronger
            // of the two.
            pushedAgainstBrake |= gains && car.AdaptiveCornerDeceleration > 5f;
            braked |= car.ShouldShowBrakeLights;
            Assert.False(gains && car.ShouldShowBrakeLights);
            before = car.ActualSpeed;
        });
        // Both cases must have occurred, or the check inside the loop would have had nothing to
        // rule out.
        Assert.True(pushedAgainstBrake && braked);
    }

    [Fact]
    public void AShotFiredAtAWallTurnsTheCarAway()
    {
        var car = Tuned(Straight(), 25f);
        // The added sideways speed sends the car towards the wall while it still points along the
        // road.
        car.Rigidbody.Velocity += Vector3.Right * 3f;
        car.TryActivateNitro();
        float redirect = 0f;
        // Just short of the two seconds of the shot, so the redirection is watched while it burns.
        Drive(1.9f, () =>
        {
            redirect = MathF.Max(redirect, car.NitroRedirectAcceleration);
            Assert.False(car.IsWallScraping);
        });
        Assert.True(redirect > 5f);
    }

    [Theory]
    [InlineData(1f, false, true)]
    [InlineData(1f, true, false)]
    public void AHeldDriftFillsTheBank(float bias, bool locked, bool earns)
    {
        var car = Tuned(new TestRoad().Straight(40f).Bend(40f, 270f).Spawn(), 20f);
        car.NitroRewardsLocked = locked;
        car.Node.Add(new SimpleDriver { cornerBias = bias });
        float reported = 0f;
        car.Nitro.ActionProgress += (_, amount) => reported += amount;
        Drive(5f);
        // Five seconds at no more than 36 a second give at most 180.
        Assert.InRange(reported, 80f, 5f * 36f);
        // Locked rewards still report their progress, but the bank stays at the 100 it began with.
        Assert.Equal(earns ? 100f + reported : 100f, car.Nitro.BankCharge, 0.01f);
    }

    [Fact]
    public void WhatADriftHasBroughtCanBeReadAfterItsEndAndPointsThatCrossTheFinishFade()
    {
        var car = Tuned(Straight(), 25f);
        var hud = Assets.Load<Template>("UI/Hud/DrivingBonus").Instantiate<DrivingBonusHUD>(Canvas.Create("Canvas").Node);
        var shown = hud.Node.Get<OpacityGroup>();
        var feed = new DrivingBonusFeed();
        feed.Tick(car, hud, suppressed: false);
        car.Nitro.ReportActionProgress(NitroRewardSource.CleanDrift, 20f);
        GameLoop.AdvanceFor(2f);
        Node score = hud.Node.FindDescendant("scoreLabel");
        float grown = score.LocalScale.X;
        car.Nitro.ReportActionEnded(NitroRewardSource.CleanDrift);
        // A second after its end the score stands at full opacity and size; half a second more and
        // it is gone.
        GameLoop.AdvanceFor(1f);
        Assert.Equal((1f, grown), (shown.Alpha, score.LocalScale.X));
        GameLoop.AdvanceFor(0.5f);
        Assert.Equal(0f, shown.Alpha);

        car.Nitro.ReportActionProgress(NitroRewardSource.CleanDrift, 20f);
        GameLoop.AdvanceFor(0.5f);
        Assert.Equal(1f, shown.Alpha);

        car.Nitro.Stop();
        feed.Tick(car, hud, suppressed: true);
        GameLoop.Advance();
        // One frame after the suppression the display has begun to fade but has not vanished.
        Assert.InRange(shown.Alpha, 0.5f, 0.99f);
        GameLoop.AdvanceFor(0.5f);
        Assert.Equal(0f, shown.Alpha);
    }

    [Fact]
    public void WhoeverIsPutBackOnTheRoadKeepsNoPointsOfTheDriftBefore()
    {
        var car = Tuned(Straight(), 25f);
        var hud = Assets.Load<Template>("UI/Hud/DrivingBonus").Instantiate<DrivingBonusHUD>(Canvas.Create("Canvas").Node);
        var feed = new DrivingBonusFeed();
        feed.Tick(car, hud, suppressed: false);
        car.Nitro.ReportActionProgress(NitroRewardSource.CleanDrift, 20f);
        GameLoop.AdvanceFor(0.3f);
        Assert.Equal(1f, hud.Node.Get<OpacityGroup>().Alpha);

        // With time stopped and no frame advanced, no fade can run, so the single Tick after the
        // teleport must clear the display by itself.
        Time.Scale = 0f;
        car.TeleportToDistance(10f);
        car.Nitro.ReportActionEnded(NitroRewardSource.CleanDrift);
        feed.Tick(car, hud, suppressed: false);
        Assert.Equal(0f, hud.Node.Get<OpacityGroup>().Alpha);
    }
}
