/*
 * Drives races through the helpers of RaceTest and checks what the race screen shows and which
 * cues are heard. A test starts a race, shifts cars along the road with Move, lets the game loop
 * run and then looks at the screen. Words and Sees judge the text in sight, while Hud and Piece
 * reach the widgets behind it. Moves add up, so the gap at any point is the sum of those before
 * it. Cue lists are often subscribed only after some time has passed, to leave out the sounds of
 * the start.
 */
using Vantor.Audio;
using Vantor.Race;
using Vantor.Replay;
using Vantor.Story;
using Vantor.UI.Animation;
using Vantor.UI.Hud;
using Vantor.Vehicle;

namespace Vantor.Tests;

/// <summary>The HUD over real races.</summary>
public sealed class RacingHudTests : RaceTest
{
    /// <summary>
    /// Looked up on each use, so a test that starts another race goes on with the view that is
    /// current then.
    /// </summary>
    static RacingHudScreenView Hud => RacingHudScreenView.Current;
    static float HudAlpha => Hud.Node.FindDescendant("hudGroup").Get<OpacityGroup>().Alpha;

    [Fact]
    public void TheHudComesInDuringTheLastCountAndLeavesBehindTheHeadline()
    {
        List<UICue> cues = [];
        UIAudio.Played += cues.Add;
        Game.introCinematicEnabled = false;
        Spawn();
        // The HUD is still invisible at 2 and complete at GO!, so its fade has to fit in between.
        Until(() => Sees("2"));
        Assert.Equal(0f, HudAlpha);
        Until(() => Sees("GO!"));
        Assert.Equal(1f, HudAlpha);

        Run.FinishEarly(RaceEndCause.TimeLimitExpired);
        GameLoop.AdvanceFor(0.4f);
        Assert.Equal((true, 0f), (Sees("OUT OF TIME"), HudAlpha));
        Assert.Equal([UICue.RaceCount3, UICue.RaceCount2, UICue.RaceCount1, UICue.RaceGo, UICue.RaceAlert], cues);

        // A new race has to clear the headline and the vignette's tone and bring the HUD back.
        Race();
        GameLoop.AdvanceFor(0.5f);
        Assert.Equal((false, 1f, FeedbackTone.Calm), (Sees("OUT OF TIME"), HudAlpha, Piece<DangerVignette>().ActiveTone));
    }

    [Theory]
    [InlineData(RaceEndCause.FinishLine, UICue.RaceFinish), InlineData(RaceEndCause.ChaseGoalReached, UICue.RaceFinish)]
    [InlineData(RaceEndCause.BattleKnockoutLoss, UICue.RaceAlert), InlineData(RaceEndCause.DamageBudgetSpent, UICue.RaceAlert)]
    public void TheFanfareIsNotForARunThatWasLost(RaceEndCause end, UICue heard)
    {
        Race();
        GameLoop.AdvanceFor(0.1f);
        // Subscribed after the start, so that the list holds nothing but the cue of the ending.
        List<UICue> cues = [];
        UIAudio.Played += cues.Add;
        Run.FinishEarly(end);
        GameLoop.Advance();
        Assert.Equal([heard], cues);
    }

    [Fact]
    public void TheMirrorHoldsTheTwoNearestCarsBehind()
    {
        Move(100f, Player);
        // Gaps are given as metres behind the player, so -20 puts a car ahead of him, where the
        // mirror must ignore it. Of the other four, 8 and 37 are the nearest.
        foreach (float behind in (float[])[75f, 37f, -20f, 50f, 8f]) AddRival("RIVAL", -behind);
        GameLoop.AdvanceFor(0.1f);
        Assert.Equal(8f, Hud.MirrorFeed.Nearest.Value.Gap, 0.5f);
        Assert.Equal(37f, Hud.MirrorFeed.Second.Value.Gap, 0.5f);
    }

    [Fact]
    public void InTheMirrorTwoSideBySideKeepTheirPlacesAndAThirdWaitsUntilOneHasFaded()
    {
        Move(100f, Player);
        CarController_V2 ann = AddRival("Ann", -20f), bo = AddRival("Bo", -21f);
        GameLoop.AdvanceFor(0.1f);
        // Ann drops from 20 to 22 m behind, which makes Bo, at 21 m, the nearest. The order by
        // distance changes, but the places in the mirror do not.
        Move(-2f, ann);
        Assert.Equal((bo, ann), (Hud.MirrorFeed.Nearest.Value.Who, Hud.MirrorFeed.Second.Value.Who));
        Assert.Equal([ann, bo], Hud.MirrorFeed.Shown);

        // At 10 m Cy displaces Ann, now the farthest of the three. Ann still shows after 0.04 s;
        // later Cy stands in Ann's place and Bo has not moved.
        CarController_V2 cy = AddRival("Cy", -10f);
        GameLoop.AdvanceFor(0.04f);
        Assert.Equal([ann, bo], Hud.MirrorFeed.Shown);
        GameLoop.AdvanceFor(0.6f);
        Assert.Equal([cy, bo], Hud.MirrorFeed.Shown);
    }

    [Fact]
    public void AFieldShowsThePlayersPlaceInIt()
    {
        Race(race => race.Opponents = (Drive.Setup with { Rivals = 3 }).ToRace().Opponents);
        CarController_V2[] rivals = [.. Session.Entrants.Skip(1).Select(entrant => entrant.Car)];
        // All cars are frozen, so the order changes through Move alone.
        foreach (CarController_V2 rival in rivals) rival.SetFrozen(true);
        Player.SetFrozen(true);
        Move(0.1f, rivals);
        GameLoop.AdvanceFor(1f);
        Assert.Contains("P3/4", Words);    // the one beside him is ahead by a hand
        Until(() => Words.Any(word => word.StartsWith("GAP")));
        Assert.Contains("P4/4", Words);    // from then on the gap is to the car ahead of that place
        // The player passes all three rivals; then two of them go 200 m further and the third
        // stays behind him, which makes him third.
        Move(100f, Player);
        GameLoop.AdvanceFor(0.5f);
        Assert.Contains("P1/4", Words);
        Move(200f, rivals[..2]);
        GameLoop.AdvanceFor(0.5f);
        Assert.Contains("P3/4", Words);
    }

    [Fact]
    public void TwoPassesInShortTurnsAreBothHeardButNotEachTurnOfAFightForOnePlace()
    {
        Race(race => race.Opponents = (Drive.Setup with { Rivals = 2 }).ToRace().Opponents);
        CarController_V2[] rivals = [.. Session.Entrants.Skip(1).Select(entrant => entrant.Car)];
        foreach (CarController_V2 car in rivals.Append(Player)) car.SetFrozen(true);
        Move(50f, rivals);
        // The second move puts this rival about 50 m beyond the other, so that the player can pass
        // them one at a time.
        Move(50f, rivals[1]);
        GameLoop.AdvanceFor(5f);
        List<UICue> cues = [];
        UIAudio.Played += cues.Add;
        // The player stands at 70, 130, 70 and 130 m in turn: he passes the first rival, passes
        // the second, loses that place and regains it. Only the first two passes are heard,
        // although each turn lasts just 0.5 s.
        foreach (float metres in (float[])[70f, 60f, -60f, 60f])
        {
            Move(metres, Player);
            GameLoop.AdvanceFor(0.5f);
        }
        Assert.Contains("P1/3", Words);
        Assert.Equal([UICue.RaceGood, UICue.RaceGood], cues);
    }

    [Fact]
    public void WhoeverTakesTheLeadOnTheLastMetresHearsThatFirstAndThenTheThreatBehind()
    {
        Race(race => race.Opponents = [new RaceOpponent()]);
        Player.SetFrozen(true);
        CarController_V2 ann = AddRival("Ann", 20f);
        GameLoop.AdvanceFor(5f);
        // Brings both cars to the last 300 m with Ann still 20 m ahead. The 21 m below then give
        // the player the lead by a single metre.
        Move(Run.RemainingDistance - 300f, Player, ann);
        GameLoop.AdvanceFor(0.5f);
        List<UICue> cues = [];
        UIAudio.Played += cues.Add;
        Move(21f, Player);
        // Both cars move alike, so the gap stays the same and only time separates the cues: the
        // good news alone within the first second, the warning within the next two.
        DriveOn(steps: 10);
        Assert.Equal([UICue.RaceGood], cues);
        DriveOn(steps: 20);
        Assert.Equal([UICue.RaceGood, UICue.RaceAlert], cues);

        void DriveOn(int steps)
        {
            for (; steps > 0; steps--)
            {
                Move(3f, Player, ann);
                GameLoop.AdvanceFor(0.1f);
            }
        }
    }

    [Fact]
    public void TheNoteOfACornerThatGivesWayToTheNextFadesWhereItStood()
    {
        Race(race => race.TrackStageId = "vuzezad-s3");
        Drive.StartAutopilot(cornerBias: 0f);
        Node passed = Hud.Node.FindDescendant("passedNote");
        // The outgoing note has a node of its own. It must be at full strength when it is first
        // seen there, since it takes over from a note that was fully visible, and be gone 0.3 s
        // later.
        Until(() => passed.Active, limit: 60f);
        Assert.Equal(1f, passed.Get<OpacityGroup>().Alpha);
        GameLoop.AdvanceFor(0.3f);
        Assert.False(passed.Active);
    }

    [Fact]
    public void TheDistanceFadesAtTheFinishAsLargeAsItStood()
    {
        Race();
        Player.SetFrozen(true);
        Move(Run.RemainingDistance - 20f, Player);
        GameLoop.Advance();
        Node distance = Hud.Node.FindDescendant("distanceLabel");
        Vector3 size = distance.LocalScale;
        Run.FinishEarly(RaceEndCause.FinishLine);
        GameLoop.Advance();
        // The first half of the check makes sure that the label had grown at all; one that had
        // kept its normal size would pass the second half without proving anything.
        Assert.Equal((true, size), (size.X > 1.2f, distance.LocalScale));
    }

    [Fact]
    public void TheGapToAGhostComesWithTheHudAndFadesWithIt()
    {
        // A ghost that stands still: 200 samples of the same position. It is armed for the current
        // track before the race that uses it is spawned.
        GhostRecorder.Sample[] frames = [.. Enumerable.Repeat(new GhostRecorder.Sample(Player.Node.Position, Quaternion.Identity), 200)];
        GhostCar.ArmLeaderboardGhost(GhostRecorder.CurrentTrackKey(), GhostRecorder.BuildGhostBytes(new() { CarId = "?" }, [], frames), "");
        Game.introCinematicEnabled = false;
        Spawn(race => race.UsesGhost = true);
        // Stops in the middle of the fade, to show that the ghost's gap is there while the HUD is
        // still coming in.
        Until(() => HudAlpha is > 0.5f and < 1f);
        Assert.True(Sees("GHOST"));
        Until(() => FinishLineTrigger.IsRunUnderWay);
        GameLoop.AdvanceFor(1f);
        Run.FinishEarly(RaceEndCause.FinishLine);
        GameLoop.Advance();
        Assert.True(Sees("GHOST") && HudAlpha > 0f);
    }

    [Fact]
    public void OnTheLastMetresTheThreatDoesNotBlinkWhileTwoDriveAbreast()
    {
        Race(race => race.Opponents = [new RaceOpponent()]);
        Player.SetFrozen(true);
        CarController_V2 ann = AddRival("Ann", -0.2f);
        GameLoop.AdvanceFor(3f);
        Move(Run.RemainingDistance - 300f, Player, ann);
        GameLoop.AdvanceFor(0.5f);
        for (int turn = 0; turn < 10; turn++)
        {
            // Ann starts 0.2 m behind and swings between 0.2 m ahead and 0.2 m behind, so the lead
            // changes on every turn while the warning must stay.
            Move(turn % 2 == 0 ? 0.4f : -0.4f, ann);
            AssertWarned();
        }

        // It fades as it stood.
        Run.FinishEarly(RaceEndCause.FinishLine);
        GameLoop.Advance();
        AssertWarned();

        void AssertWarned()
        {
            // Judges the warning by its hue, with more red than green, so the exact tint may
            // change.
            Color gap = Hud.Node.FindDescendant("gapLabel").Get<Text>().Tint;
            Assert.True(gap.R > gap.G, $"{gap} is no warning");
        }
    }

    [Fact]
    public void ARivalsNameStaysOverHisCarWhileAnotherBesideHimTakesTurnsInBeingNearer()
    {
        Race(race => race.Opponents = [new RaceOpponent()]);
        Player.SetFrozen(true);
        CarController_V2 ann = AddRival("Ann", 20f, -1.5f);
        AddRival("Bo", 20.5f, 1.5f);
        GameLoop.AdvanceFor(2.2f);
        Assert.DoesNotContain("Ann", Words);    // fresh off the grid, a car's length would read as seconds
        GameLoop.AdvanceFor(0.8f);
        for (int turn = 0; turn < 10; turn++)
        {
            // Ann swings between 21 and 20 m ahead while Bo stays at 20.5, so each is the nearer
            // one in turn. The tag must stay with Ann all the same.
            Move(turn % 2 == 0 ? 1f : -1f, ann);
            GameLoop.AdvanceFor(0.1f);
            Assert.Contains("Ann", Words);
        }
        // Now Ann is at 30 m and Bo is clearly nearer. The tag does not jump across: it first goes
        // out and then comes up again with Bo's name.
        Move(10f, ann);
        GameLoop.AdvanceFor(0.6f);
        Assert.False(Hud.Feedback.TagFloats);
        Until(() => Hud.Feedback.TagFloats);
        GameLoop.AdvanceFor(0.1f);
        Assert.Contains("Bo", Words);
    }

    [Fact]
    public void ABattleShowsItsGaugeWithoutFlickerCountsDownAndCallsTheLastLap()
    {
        Race(race =>
        {
            (race.Mode, race.BattleLapCount, race.BattleWinGap) = (StoryRaceMode.Battle, 2, 80f);
            race.Opponents = (Drive.Setup with { Rivals = 1 }).ToRace().Opponents;
        });
        CarController_V2 rival = Session.Entrants[1].Car;
        // With its bot off and the car frozen, the rival stays where Move puts it.
        Session.Entrants[1].Bot.Enabled = false;
        rival.SetFrozen(true);
        // Takes away the rival's lead on the grid, so that the metres below are the true gap.
        Move(-Road.SignedDistanceDelta(Player.RoadDistance, rival.RoadDistance), rival);
        // The gap runs through 48, 52, 48 and 44 m with a winning gap of 80. The gauge appears
        // between 48 and 52 but goes only between 48 and 44, so 48 m gives either answer,
        // depending on what was shown before.
        foreach (var (metres, shown) in ((float, bool)[])[(48f, false), (4f, true), (-4f, true), (-4f, false)])
        {
            Move(metres, rival);
            GameLoop.Advance(Time.Step);
            Assert.Equal(shown, Piece<GapGauge>().Node.Get<ShownFade>().IsShown);
        }

        // The rival is now 84 m ahead, beyond the winning gap of 80, which starts the countdown.
        Move(40f, rival);
        Until(() => Sees("CLOSE THE GAP") && Sees("4"));
        Assert.Equal(FeedbackTone.Critical, Piece<DangerVignette>().ActiveTone);
        // Closes the gap to 24 m before both cars go round, so that the battle is still on when
        // the last lap begins.
        Move(60f, Player);
        Move(Road.RaceLength, Player, rival);
        Until(() => Sees("LAST LAP") && Sees("LAP 2/2"), limit: 2f);
    }

    [Fact]
    public void TheRibbonWarnsAsTheRoadRunsOutAndStartsAfreshWithTheRetry()
    {
        RouteRibbonController ribbon = Piece<RouteRibbonController>();
        List<RouteRibbonController.RoadWarning> stages = [];
        // The shares add up, so the stages are read at about 0.6, 0.7 and 0.9 of the race. The
        // fourth is read from the same ribbon after the restart.
        foreach (float share in (float[])[0.6f, 0.1f, 0.2f])
        {
            Move(Road.RaceLength * share, Player);
            stages.Add(ribbon.RoadWarningStage);
        }
        Race();
        Assert.Equal("None Warning Alarm None", string.Join(' ', stages.Append(ribbon.RoadWarningStage)));
    }

    [Fact]
    public void EarnedNitroFliesToTheButtonAndADriftIsGradedOnce()
    {
        NitroChargeStream stream = Piece<NitroChargeStream>();
        // Empties the bank first, so that there is room for the charge that is earned.
        Player.Nitro.SetBankCharge(0f);
        float earned = Player.Nitro.Earn(30f, NitroRewardSource.CleanDrift);
        Player.Nitro.ReportActionProgress(NitroRewardSource.CleanDrift, 20f);
        GameLoop.AdvanceFor(0.3f);
        // After 0.3 s the whole amount is still on its way, and the grade and multiplier stand.
        // The score comes once the charge has landed, and is gone about 3.4 s after the drift.
        Assert.Equal((true, earned), (earned > 0f, stream.ChargeInFlight));
        Assert.True(stream.Mesh.VertexCount > 0 && Sees("AWESOME DRIFT") && Sees("×1.6"));

        GameLoop.AdvanceFor(1f);
        Assert.Equal((0f, true), (stream.ChargeInFlight, Sees("2,000")));
        GameLoop.AdvanceFor(2.1f);
        Assert.False(Sees("2,000"));
    }

    [Theory]
    [InlineData(StoryRaceMode.DriftTrial, false), InlineData(StoryRaceMode.Sprint, true)]
    public void WhereSlidesAreScoredNoOtherScoreStandsBesideThat(StoryRaceMode mode, bool shown)
    {
        Race(race => race.Mode = mode);
        GameLoop.AdvanceFor(0.1f);
        Player.Nitro.ReportActionProgress(NitroRewardSource.CleanDrift, 20f);
        GameLoop.AdvanceFor(0.8f);
        // The praise appears in both modes; points and multiplier are left out in the drift trial,
        // which keeps a score of its own.
        Assert.Equal((true, shown, shown), (Sees("AWESOME DRIFT"), Sees("2,000"), Sees("×1.6")));
    }

    [Fact]
    public void TheNitroKeyShakesAnEmptyButtonAndFiresNothingInThePause()
    {
        List<UICue> cues = [];
        UIAudio.Played += cues.Add;
        // Sets the charge, lets it take effect, presses the key and returns the shots fired so
        // far, not those of this press.
        int PressNitro(float charge)
        {
            Player.Nitro.SetBankCharge(charge);
            GameLoop.AdvanceFor(0.05f);
            Press(Key.LeftShift);
            return Player.Nitro.Telemetry.shotsFired;
        }
        Assert.Equal((0, 1), (PressNitro(0f), cues.Count(cue => cue == UICue.Denied)));
        Press(Key.Escape);
        Assert.Equal((true, 0), (Hud.IsPaused, PressNitro(100f)));
        Press(Key.Escape);
        // The count of refusals is read after the shot, and it is still one: the press during the
        // pause was neither fired nor refused.
        Assert.Equal((false, 1, 1), (Hud.IsPaused, PressNitro(100f), cues.Count(cue => cue == UICue.Denied)));

        // Outside a race an empty bank is no reason for a refusal, nor is a press in the very
        // frame in which the race begins.
        Player.EndNitroRace();
        PressNitro(0f);
        Player.BeginNitroRace();    // the frame of GO
        Press(Key.LeftShift);
        Assert.Equal((1, 1), (Player.Nitro.Telemetry.shotsFired, cues.Count(cue => cue == UICue.Denied)));
    }

    [Fact]
    public void KeysClickLikeTheButtonsThatTheyStandFor()
    {
        List<UICue> cues = [];
        UIAudio.Played += cues.Add;
        foreach (Key key in new[] { Key.V, Key.Escape, Key.Escape })
        {
            Press(key);
            GameLoop.AdvanceFor(0.3f);
        }
        Assert.Equal([UICue.Click, UICue.Click, UICue.Click], cues);
    }

    /// <summary>
    /// One of the two comes with the pause and the other goes with it. The test reads the starting
    /// state and flips its expectation on each turn, so the same steps serve both.
    /// </summary>
    [Theory, InlineData("sidePauseRoot"), InlineData("instruments")]
    public void ThePauseAndWhatItHidesFadeBothWays(string id)
    {
        Node piece = Hud.Node.FindDescendant(id);
        bool shown = piece.Active;
        for (int turn = 0; turn < 2; turn++)
        {
            Press(Key.Escape);
            // Read straight after the key press: a piece that jumped to either end instead of
            // fading would fail here.
            Assert.InRange(OpacityGroup.AlphaOf(piece), 0.01f, 0.99f);
            GameLoop.AdvanceFor(0.3f);
            Assert.Equal(shown = !shown, piece.Active);
        }
    }

    [Fact]
    public void TheCornerNotesStayInWhateverFrameThePauseComes()
    {
        var notes = Piece<CornerNotesHudView>();
        Move(Road.RaceDistanceFromStart(notes.Catalog.Definitions[0].EntryM) - 15f, Player);
        Until(() => notes.Model.Shown);
        // One more frame passes before each new pause, so the six pauses fall at different moments
        // of the note's appearance.
        for (int pause = 0; pause < 6; pause++)
        {
            Press(Key.Escape);
            Assert.True(Hud.IsPaused && notes.Model.Shown);
            Press(Key.Escape);
            GameLoop.Advance();
        }
    }

    [Fact]
    public void AGhostThatBeginsAgainIsFoundAtOnce()
    {
        float start = Road.AdvanceRaceDistance(Road.RaceStartDistance, 30f);
        Road.GetPointAtDistance(start, out Vector3 point, out _, out Vector3 right);
        // The hint is 900 m off, as it is when a ghost jumps back to its start. The search must
        // still find the point 30 m into the race, 2 m to the right, which counts as positive.
        Assert.True(GhostTracker.Locate(Road, point + 2f * right, hint: start + 900f, out float found, out float lateral));
        Assert.Equal((0f, 2f), (MathF.Round(found - start), MathF.Round(lateral)));
    }

    [Fact]
    public void AnEndlessDriveRoundALoopStartsItsRibbonAnewWithEachLap()
    {
        Race(race => race.IsEndless = race.UseFullLoop = true);
        var ribbon = new RouteRibbonExistingRaceAdapter(Road);
        Move(Road.RaceLength * 1.25f, Player);
        // One and a quarter rounds give lap index 1, counted from zero, and a quarter of the
        // ribbon.
        Assert.Equal((1, 0.25f), (ribbon.PlayerLapIndex, MathF.Round(ribbon.PlayerLapProgress01, 2)));
    }

    [Theory]
    [InlineData("sprint", "LAP"), InlineData("drift", "TARGET 15,000"), InlineData("delivery", "CRASH"), InlineData("ranked", "-18 REP")]
    [InlineData("lesson", "24 m TO CATCH"), InlineData("chase", "1/3")]
    public void EachKindOfRaceShowsItsOwnAndNothingClashes(string scene, string text)
    {
        HudScenes.Open(scene, new Arguments());
        GameLoop.AdvanceFor(0.05f);
        // The sprint is the one negative case: its text, LAP, must be absent.
        Assert.Equal(scene != "sprint", Words.Any(words => words.Contains(text)));
        // A corner note is small, and crosses the screen, while it grows out of the road.
        Piece<CornerNotesHudView>().HideImmediate();
        Assert.Empty(ScreenCheck.Run());
    }

    [Fact]
    public void HowFarAheadAHuntedRivalIsStandsThereUntilTheDuelBegins()
    {
        Spawn(race => (race.Mode, race.IsChase, race.UseFullLoop, race.ChaseTargetCount) = (StoryRaceMode.Chase, true, true, 3));
        Player.SetFrozen(true);
        CarController_V2 rival = BareCar(100f, 0f);
        ChaseSessionDirector.Instance.SendOut(new ChaseCar(rival, null, null), rival.RoadDistance);
        rival.SetFrozen(true);
        GameLoop.AdvanceFor(0.1f);
        Assert.True(Sees("GAP 100 m"));
        // Brings the rival from 100 m to 8 m ahead, near enough for the duel to take over from the
        // distance.
        Move(-92f, rival);
        GameLoop.AdvanceFor(0.3f);
        Assert.DoesNotContain(Words, words => words.StartsWith("GAP"));
    }

    [Fact]
    public void AHitDropsTheHealthBarOnlyWhenItsFigureLands()
    {
        Race(race => race.DamageLimit = 10f);
        GameLoop.AdvanceFor(0.5f);
        (DamageFlyouts flyouts, CarHealthBar bar) = (Piece<DamageFlyouts>(), Piece<CarHealthBar>());
        flyouts.Spawn(new CarDamageEvent(Player.Node.Position, 1f, 0.046f, 0.954f, 0.35f, Scrape: false));
        GameLoop.AdvanceFor(0.5f);
        flyouts.Spawn(new CarDamageEvent(Player.Node.Position, 1f, 0.05f, 0.904f, 0.1f, Scrape: true));
        GameLoop.AdvanceFor(0.1f);
        // The two hits come within one flight and are merged under the heavier one's name. Health
        // falls to 0.904, which is shown as 91%, so the figure reads -9% to agree with the bar,
        // although the hits add up to 9.6%.
        Assert.Equal((1f, true, false),
            (bar.Health01, Words.Any(words => words.Contains("DENT") && words.Contains("-9%")), Words.Any(words => words.Contains("SCRAPE"))));
        GameLoop.AdvanceFor(0.2f);
        Assert.Equal((0.904f, true), (bar.Health01, Sees("91%")));

        // This hit lies behind the camera, where no figure can be seen flying, so the bar drops at
        // once.
        flyouts.Spawn(new CarDamageEvent(Camera.Main.Node.PointToWorld(Vector3.Back), 1f, 0.4f, 0.5f, 1f, Scrape: false));
        Assert.Equal(0.5f, bar.Health01);
    }

    [Fact]
    public void TheHitThatWrecksTheCarGivesNoWarningOfALastOne()
    {
        Race(race => race.DamageLimit = 0.001f);
        Until(() =>
        {
            // Pushes the car sideways on each check until something is struck; with so low a
            // limit, the first real hit wrecks it.
            Player.Rigidbody.Velocity = Player.Node.Right * 12f;
            return CarDamageTracker.Active.Failed;
        });
        GameLoop.AdvanceFor(0.05f);
        Assert.Equal((true, false), (Sees("CAR WRECKED"), Sees("ONE MORE HIT")));
    }

    [Fact]
    public void OnlineNewsIsToldOnceAndInTurnAndTheDeadlineCounts()
    {
        List<string> told = [];
        for (int frame = 0; frame < 300; frame++)
        {
            Hud.Feedback.TickOnlineHeadToHead(stillRacing: true, connectionLost: true, rivalLeft: true, rivalFinished: false, -1f);
            GameLoop.Advance(Time.Step);
            // Notes a headline unless it was the last one noted, so one that stands for many
            // frames counts once but a return after the other would show. The query reads told
            // itself, so it is put in a list before told is extended.
            told.AddRange([.. Words.Intersect(["CONNECTION LOST", "RIVAL LEFT"]).Except(told.TakeLast(1))]);
        }
        Assert.Equal(["CONNECTION LOST", "RIVAL LEFT"], told);
        // The seconds left are rounded up, so 9.2 reads as 10.
        Hud.Feedback.TickOnlineHeadToHead(stillRacing: true, false, false, false, finishTimeRemaining: 9.2f);
        Assert.True(Sees("10") && Sees("FINISH OR LOSE"));
    }

    /// <summary>
    /// Surveys the screen anew on each use, so a condition given to Until sees every change.
    /// </summary>
    static IEnumerable<string> Words => Sight.Frontmost().Select(seen => seen.Graphic).OfType<Text>().Select(Sight.WordsOf);

    /// <summary>
    /// Compares whole labels: 4 is not found in P3/4.
    /// </summary>
    static bool Sees(string text) => Words.Contains(text);

    static T Piece<T>() where T : Component => Hud.Node.FindInChildren<T>();
}
