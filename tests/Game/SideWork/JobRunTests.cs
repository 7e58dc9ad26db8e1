/*
 * Plays side jobs in the running game, from the start of a course to the results screen and what
 * it leaves in the purse and on the offer. Each test gets its own JobVisit, which starts a course
 * and drives it, while the scripted player handles touches, keys and waiting. The director moves
 * through its phases as the car drives, so a test first drives to the phase it needs and only then
 * looks or interferes. The helpers either shorten a leg or watch one handover frame by frame, and
 * they rely on being called in the right phase.
 */
using Vantor.Audio;
using Vantor.Car.Effects;
using Vantor.Car.Preview;
using Vantor.Race;
using Vantor.Rendering;
using Vantor.Story;
using Vantor.UI.CityMap;
using Vantor.Vehicle;

namespace Vantor.Tests.Jobs;

/// <summary>Side jobs in the real game, from the board to the results.</summary>
public sealed class JobRunTests : SceneTest
{
    /// <summary>
    /// HurryOn leaves these last metres to the real driver, so that the end of a leg is reached by
    /// driving and not by a hop.
    /// </summary>
    const float LastMetres = 120f;

    readonly JobVisit visit;

    public JobRunTests() => visit = new JobVisit(new Arguments());

    static PartsRunDirector Director => JobVisit.Director;

    ScriptedPlayer Player => visit.Player;

    /// <summary>Moves the car on in hops small enough to count as driving.</summary>
    void HurryOn(Func<float> remaining)
    {
        var car = GameManager.Instance.PlayerCar;
        Player.Frame();
        // Only a falling distance ends this loop, so each hop has to be one that the game counts.
        while (remaining() > LastMetres)
        {
            // A longer hop risks being taken for a jump, as leg progress refuses steps that are
            // too long for the speed, and then the remaining distance would not fall.
            float station = car.Road.AdvanceRaceDistance(car.RoadDistance, 4f);
            Vector3 forward = JobArrivalDrive.RoadForward(car.Road, station);
            car.Rigidbody.SetPose(JobArrivalDrive.RoadPoint(car.Road, station, 0f), Turn.Look(forward));
            // The car is left without any motion of its own, so physics adds nothing to the hop.
            car.Rigidbody.Velocity = car.Rigidbody.AngularVelocity = Vector3.Zero;
            // The sampler works out the load's acceleration from one velocity to the next, so it
            // has to forget the last sample or the hop would pull at the cargo. Jobs without a
            // cargo rig have nothing to reset.
            Director.Cargo?.Sampler.Invalidate();
            Player.Frame();
        }
    }

    /// <summary>The truck drives out with its beam ahead, and neither swings round on the spot nor halts as the player takes over.</summary>
    void LeaveSmoothly()
    {
        // The beam is a node of its own, so its heading is compared with the truck's on each frame
        // below.
        Node truck = GameManager.Instance.PlayerCar.Node, beam = truck.FindInChildren<CorneringBeam>().Node;
        (float heading, Vector3 place) = (Turn.Heading(truck.Forward), truck.Position);
        float moved = 0f;
        visit.DriveUntil(() =>
        {
            float before = heading;
            // Measured before the phase is tested, so that the value left at the end belongs to
            // the very frame in which the player takes over.
            moved = Vector3.Distance(place, truck.Position);
            (heading, place) = (Turn.Heading(truck.Forward), truck.Position);
            if (Director.Phase != PartsRunPhase.Departure) return true;
            // A turn of more than one degree in a single frame would show as swinging round on the
            // spot.
            Assert.InRange(Maths.DeltaAngle(before, heading), -1f, 1f);
            Assert.Equal(0f, Maths.DeltaAngle(heading, Turn.Heading(beam.Forward)), 1f);
            return false;
        });
        // One frame at release speed is the yardstick: a halt at the handover would give about 0
        // and a jump more than 1.6 times as much.
        float usual = Director.Course.ReleaseSpeed * Player.FrameSeconds;
        Assert.InRange(moved, 0.4f * usual, 1.6f * usual);
    }

    /// <summary>The truck parks itself, and neither stops for a frame as it takes over nor seems to get further away.</summary>
    void ArriveSmoothly()
    {
        CarController_V2 car = GameManager.Instance.PlayerCar;
        // The approach is watched at 60 frames a second; the usual step is put back at the end
        // because the caller goes on using the same player.
        Player.FrameSeconds = 1f / 60f;
        Vector3? before = null;
        int frames = 0;
        // Infinity lets the first comparison pass, whatever the distance is.
        float left = float.PositiveInfinity;
        visit.DriveUntil(() =>
        {
            Assert.True(Director.RemainingMetres <= left);
            left = Director.RemainingMetres;
            // The way covered between two frames, divided by the frame time, has to match the
            // reported speed within 15 percent. The first frame has no earlier place to compare
            // with, and slow driving is left out.
            if (before is { } place && car.ActualSpeed > 10f)
                Assert.InRange(Vector3.Distance(car.Node.Position, place) / Player.FrameSeconds, 0.85f * car.ActualSpeed, 1.15f * car.ActualSpeed);
            before = car.Node.Position;
            // Frames are counted only once the approach has begun, so the drive stops on its
            // seventh frame, after the takeover has been watched.
            return Director.Phase == PartsRunPhase.StoreApproach && ++frames > 6;
        });
        Player.FrameSeconds = Time.Step;
    }

    [Fact]
    public void PostsAndTapeCloseTheLaybysOnTheWayButNotTheJobsOwn()
    {
        visit.Start("akebi.deliver_works");
        Node car = GameManager.Instance.PlayerCar.Node;
        (MeshRenderer Row, Vector3[] Points)[] rows =
            [.. from node in GameManager.Instance.Track.Node.Tree()
                where node.Name == nameof(ClosedLaybys)
                let row = node.Get<MeshRenderer>()
                select (row, row.Mesh.ReadPositions())];
        HashSet<MeshRenderer> seen = [];
        visit.DriveUntil(() =>
        {
            // Rows can be switched on and off along the way, so the enabled ones are picked afresh
            // on each frame.
            foreach (var (row, points) in rows.Where(row => row.Row.Enabled))
            {
                seen.Add(row);
                Assert.DoesNotContain(points, point => Vector3.Distance(point, car.Position) < 1.5f);
            }
            // The callback never asks for a stop, so the whole job is driven and watched.
            return false;
        });
        // At least one row was shown, and at least two stayed hidden throughout.
        Assert.InRange(seen.Count, 1, rows.Length - 2);
    }

    [Fact]
    public void TheLensFollowsACarThatPullsOutBeforeItFillsThePictureAndGoesOnWithoutAJump()
    {
        visit.Start("akebi.deliver_col");
        Node car = GameManager.Instance.PlayerCar.Node, lens = GameManager.GameplayCamera.Node;
        Vector3? before = null;
        int driven = 0;
        visit.DriveUntil(() =>
        {
            // The offset from the car to the lens, not the lens's own place, so the car's driving
            // does not count as camera movement.
            Vector3 place = lens.Position - car.Position;
            Assert.True(place.Length() > 5f);
            // Until the camera is behind the car only the distance matters, since the shot may
            // still cut or swing.
            if (!GameManager.GameplayCamera.IsBehindCar) return false;
            // The first offset is compared with itself and gives 0; from then on it may change by
            // 0.3 m a frame at most.
            Assert.InRange(Vector3.Distance(place, before ?? place), 0f, 0.3f);
            before = place;
            return FinishLineTrigger.IsRunUnderWay && ++driven > 10;
        });
    }

    [Fact]
    public void TheWayOutIsSeenFromItsPlaceAlsoAfterADriftBattle()
    {
        MapEventDefinition battle = Array.Find(MapCareerEvents.Definitions, static pin => pin.Kind == MapEventKind.Drift);
        Assert.True(MapCareerEvents.LaunchRace(battle, out _));
        // The battle has to be showing the rival before it is left, so that the job starts after
        // another mode has really used the camera.
        Player.WaitUntil(() => DriftBattlePrototypeController.Instance.WatchingRival, "the battle");
        visit.Leave().Start("akebi.deliver_works");
        Assert.NotNull(GameManager.GameplayCamera.ExternalShot);
    }

    [Theory, InlineData("akebi.parts_col"), InlineData("dadoruri.pickup_dam"), InlineData("akebi.deliver_works")]
    public void WhoeverKnowsTheWayOutHoldsAFingerDownAndDrives(string course)
    {
        var place = new Vector2(200f, 300f);
        visit.Start(course);
        // The finger stays down for 1.1 s, since the skip needs a hold and not a tap.
        Player.WaitForText("HOLD TO SKIP").Touch(PointerAction.Down, place).Wait(1.1f).Touch(PointerAction.Up, place).Wait(0.2f);
        Assert.True(FinishLineTrigger.IsRunUnderWay && !Player.Sees("HOLD TO SKIP"));
        Assert.InRange(GameManager.Instance.PlayerCar.ActualSpeed, 4f, 10f);
        visit.DriveFor(2f);
        // Passes without a cargo rig or with an empty one, so the same line serves deliveries and
        // trips out to a pickup; only a load that was aboard and got lost fails.
        Assert.True(Director.Cargo is not { Loaded: true, Lost: true });
    }

    [Fact]
    public void TheTowJobGoesOutEmptyComesHomeWholeAndPaysOnce()
    {
        visit.Start(JobCourseTable.VuzezadCollect);
        // A short wait so that the departure is running and its sound has been set up before both
        // are read.
        Player.Wait(0.2f);
        Assert.True(Director.Phase == PartsRunPhase.Departure && AmbienceController.Instance.ZoneMetres >= 0f);    // the road is heard
        LeaveSmoothly();
        visit.DriveFor(0.2f);
        Assert.InRange(GameManager.Instance.PlayerCar.Rpm, 1500f, 2500f);    // it rolls on in second gear
        visit.DriveFor(0.8f);
        long before = StoryEconomy.Cash;
        Assert.True(Player.CheckScreen().Sees("COLLECT THE CAR") && !Director.Cargo.Loaded);

        ArriveSmoothly();
        // The car to be collected is told from the truck by its DisplayCar, and Single also proves
        // that there is just one.
        var shadow = Scenes.FindAll<CarGroundShadowController>().Single(one => one.Node.Get<DisplayCar>() != null);
        Assert.True(shadow.Enabled);    // the stranded car stands on the ground

        Player.CheckScreen().Touch(PointerAction.Down, new(200f, 500f)).Wait(1.1f).Touch(PointerAction.Up, new(200f, 500f));
        Player.WaitUntil(() => Director.RemainingMetres == 0f, "the skipped arrival", seconds: 1f).Frame();
        float FromTheLens(Component seen) => Vector3.Distance(Camera.Main.Node.Position, seen.Node.Position);
        Assert.True(FromTheLens(shadow) < FromTheLens(GameManager.Instance.PlayerCar));    // the truck does not hide the stranded car

        // The wipe is open before the pickup too, so waiting for it to cover first is what makes
        // the second wait mean the way back.
        Player.WaitUntil(() => Chauffeur.Wipe.Covered, "the pickup").WaitUntil(() => !Chauffeur.Wipe.Covered, "the way back").Wait(0.1f);
        Assert.InRange(GameManager.Instance.PlayerCar.ActualSpeed, 5f, 7f);    // the picture opens on a truck that rolls
        visit.DriveTo(PartsRunPhase.ReturnDrive).DriveFor(1f);
        // The way home uses the same road in reverse, and the stranded car's shadow is gone
        // because the car is now on the truck.
        Assert.True(Player.CheckScreen().Sees("RETURN TO ZARUZA") && GameManager.Instance.Track.DriveReversed && !shadow.Enabled);
        visit.DriveToTheEnd();
        Assert.Equal((true, 4, true), (Director.LastResult.Delivered, Director.LastResult.Retained, visit.Offer.done));
        int paid = StoryEconomy.Cash;
        // The purse may grow by more than the award itself, so its growth is only the upper bound.
        Assert.InRange(StoryRaceContext.LastCashAwarded, 1, paid - before);

        Player.Wait(4f).CheckScreen().Tap("CONTINUE").WaitFor<VuviriCityMapScreenView>();
        Assert.False(Director.SessionActive || GameManager.GameplayCamera.ExternalShot != null);
        // Leaving the results must not pay again, and the search includes inactive nodes, so a rig
        // that was merely hidden would be found.
        Assert.Equal((paid, null), (StoryEconomy.Cash, Scenes.Find<CargoProxyRig>(Search.All)));
    }

    [Fact]
    public void AWildDriverLosesTheLoadAndTriesAgainFromThePickup()
    {
        // Taken before the job starts, to show at the end what the two attempts together add.
        int started = PlayerStats.TotalStarted, finished = PlayerStats.TotalFinished, wins = PlayerStats.TotalWins;
        visit.Start(JobCourseTable.VuzezadPartsRun).DriveTo(PartsRunPhase.Outbound);
        HurryOn(() => Director.RemainingMetres);
        List<UICue> cues = [];
        UIAudio.Played += cues.Add;
        visit.Manner = Manner.Wild;
        visit.DriveToTheEnd();
        // More than one warning but no more than five: the alert must not sound again on each
        // frame of wild driving.
        Assert.InRange(cues.Count(cue => cue == UICue.RaceAlert), 2, 5);
        Assert.Equal((false, 0, 1), (Director.LastResult.Delivered, Director.LastResult.Retained, visit.Offer.losses));
        Assert.Equal(RadioMode.Menu, RadioController.Instance.Mode);

        // Set before RETRY is tapped, as the next attempt starts on the way back with the load
        // aboard.
        visit.Manner = Manner.Steady;
        Player.Wait(4f).CheckScreen().Tap("RETRY").WaitUntil(() => Director.Phase == PartsRunPhase.ReturnDrive, "the second attempt");
        Assert.Equal(RadioMode.Race, RadioController.Instance.Mode);
        visit.DriveToTheEnd();
        PartsRunResult result = Director.LastResult;
        Assert.Equal((true, 4, PartsRunStart.PickupRetry, true), (result.Delivered, result.Retained, result.Origin, visit.Offer.done));
        Player.Frame();
        // The lost attempt and the retry count together as one start, one finish and one win.
        Assert.Equal((started + 1, finished + 1, wins + 1), (PlayerStats.TotalStarted, PlayerStats.TotalFinished, PlayerStats.TotalWins));
    }

    [Fact]
    public void ACarThatFellOffTheFlatbedIsNotSeenBehindTheResults()
    {
        visit.Start("vuzezad.pickup_terrace").DriveTo(PartsRunPhase.ReturnDrive).DriveFor(1f);
        Node customersCar = Director.Cargo.Node.Tree().First(node => node.Name.StartsWith("CollectCustomerCar"));
        for (int strap = 0; strap < 4; strap++) Director.DebugBreakStrap(strap);
        // With its straps broken the car is kicked sideways on each frame until it is lost or the
        // director refuses another kick.
        visit.DriveUntil(() => !Director.DebugKick(Vector3.Right) || Director.Cargo.Lost);
        // The fallen car stays visible while the run goes on and is hidden only by the time the
        // results show.
        Assert.True(customersCar.IsActiveInTree);
        visit.DriveToTheEnd();
        Assert.False(Director.LastResult.Delivered || customersCar.IsActiveInTree);

        Player.Wait(4f).Tap("RETRY").WaitUntil(() => Director.Phase == PartsRunPhase.ReturnDrive, "the second attempt");
        // The same node is checked again, so a retry has to bring this car back rather than build
        // another.
        Assert.True(customersCar.IsActiveInTree);
    }

    [Fact]
    public void APickupRunsOutOfTimeAndNeitherQuittingNorLosingFocusCostsAnything()
    {
        visit.Start("vuzezad.pickup_terrace").DriveTo(PartsRunPhase.ReturnDrive).DriveFor(3f);
        Application.SetFocused(false);
        Player.Frame();
        Vector3 strap = Director.Cargo.BarAnchorWorld(0);
        Player.Wait(1f);
        // A point on the load in world space shows that nothing moved during a second without
        // focus.
        Assert.Equal(strap, Director.Cargo.BarAnchorWorld(0));
        Application.SetFocused(true);
        // Getting the focus back does not restart the game; the player has to resume it.
        Player.Tap("RESUME");

        // Shortens the job clock so that it runs out on the way home.
        StoryRaceContext.Active.JobClockSeconds = 4f;
        visit.DriveToTheEnd();
        Assert.True(Director.LastResult.OutOfTime);

        // Nobody has to take the wheel again, so the road behind the results waits for no press.
        Player.Wait(4f);
        Application.SetFocused(false);
        Player.Frame();
        Application.SetFocused(true);
        Player.Frame();
        Assert.False(Time.Held);
        Player.Tap("RETRY").WaitUntil(() => Director.Phase == PartsRunPhase.ReturnDrive, "the second attempt");
        (long silver, int losses) = (StoryEconomy.Cash, visit.Offer.losses);

        // RETRY starts at the pickup and raises the retry count, while RESTART opens a new session
        // at the departure, which is why a count of 0 marks it.
        Player.Wait(0.2f).Press(Key.Escape).CheckScreen().Tap("RESTART").WaitUntil(() => Director.Retries == 0, "a new session").Settle();
        Assert.Equal(PartsRunPhase.Departure, Director.Phase);
        Player.Press(Key.Escape).WaitForText("QUIT").Tap("RESUME");
        visit.DriveFor(2f);
        Player.Press(Key.Escape).Tap("QUIT").WaitFor<VuviriCityMapScreenView>();
        Assert.Equal((silver, losses, false), (StoryEconomy.Cash, visit.Offer.losses, visit.Offer.HasOpenAttempt));
    }

    [Fact]
    public void AJobThatCannotBeStagedSaysSoAndIsTriedAgainOrLeftWithKeys()
    {
        // The place is spoilt at each preparation and not just once, so trying again fails in the
        // same way.
        GameManager.Instance.RacePreparationStarted += () => StoryRaceContext.Active.JobDropId = "nowhere";
        visit.Start("vuzezad.parts_farm");
        Player.WaitForText("NOT AVAILABLE").Wait(1f).CheckScreen();
        Player.Press(Key.Down).Press(Key.Enter).WaitUntil(() => Director.Retries == 1, "another try");
        Player.Wait(2f).Press(Key.Escape).WaitFor<VuviriCityMapScreenView>();
        // An error about anything but the missing place fails the test.
        Assert.All(TakeErrors(), error => Assert.Contains("nowhere", error));
    }

    [Fact]
    public void AnAttemptThatWasMeddledWithPaysNothing()
    {
        visit.Start("dadoruri.pickup_dam").DriveTo(PartsRunPhase.ReturnDrive);
        long silver = StoryEconomy.Cash;
        // Each call has to be accepted. The zero kick moves nothing, and strap 0 is the one that
        // Describe calls FL.
        Assert.True(Director.DebugBreakStrap(0) && Director.DebugStrapWear(false) && Director.DebugKick(Vector3.Zero));
        Assert.Contains("strap FL: BROKEN", Director.Describe());
        HurryOn(() => Director.RemainingMetres);
        visit.DriveToTheEnd();
        // The job still ends as delivered, with 3 retained where an untouched run keeps 4, but it
        // brings no cash and the offer stays open.
        Assert.Equal(
            (true, 3, silver, false), (Director.LastResult.Delivered, Director.LastResult.Retained, StoryEconomy.Cash, visit.Offer.done));
    }

    [Fact]
    public void ACustomersCarParksItselfAtAHouseBeforeTheResultsShow()
    {
        // The offer is changed before the start, so that the course is staged with this drop and
        // at night, when the yard lamp matters.
        visit.Start("akebi.deliver_works", offer => (offer.dropId, offer.time) = ("hut", (int)TimeOfDayOverride.Night))
            .DriveUntil(() => FinishLineTrigger.IsRunUnderWay);
        // This job is measured by the finish line and not by the director, so its distance is what
        // HurryOn has to watch.
        HurryOn(() => FinishLineTrigger.Instance.RemainingDistance);
        visit.DriveUntil(() => CarDeliveryEnds.Instance.OwnsEnding).DriveFor(0.5f);
        Assert.True(Player.Sees("HOLD TO SKIP"));
        visit.DriveToTheEnd();
        Assert.False(Player.Sees("HOLD TO SKIP"));
        // The parking place is worked out again from the drop set on the offer, so both have to
        // name the same one.
        JobPlaces.Load("Akebi").TryDrop("hut", out JobDrop drop);
        JobArrivalDrive.TryDropPose(GameManager.Instance.Track, drop, out Vector3 stop, out _);
        Assert.InRange(Vector3.Distance(stop, GameManager.Instance.PlayerCar.Node.Position), 0f, 0.3f);
        Assert.Equal((true, RaceOutcome.Win, true), (CarDeliveryEnds.Instance.EndedParked, StoryRaceContext.LastOutcome, visit.Offer.done));

        FakeLightPoint lamp = Scenes.FindAll<FakeLightPoint>().Single(light => light.Node.Name == "YardLamp");
        float first = lamp.Color.A;
        Player.Wait(1f);
        // The lamp must be at less than a fifth of the strength it has a second later, which also
        // fails for a lamp that stays dark.
        Assert.True(first < 0.2f * lamp.Color.A, "The lamp lit the yard up at once");
    }
}
