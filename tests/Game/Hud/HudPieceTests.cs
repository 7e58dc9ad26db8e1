/*
 * Checks single HUD widgets outside a race. Piece instantiates a template from UI/Hud on a new
 * canvas; a test then feeds the widget values, moves time on and reads back labels, widths or
 * audio cues. Label and Width find nodes by id, so those ids in the templates are part of what the
 * tests depend on. Many widgets hold on to an earlier figure, so the order of calls within a test
 * matters: each expected list is read from left to right with the state carried over.
 */
using Vantor.Audio;
using Vantor.Race;
using Vantor.UI.Hud;

namespace Vantor.Tests;

public sealed class HudPieceTests : SceneTest
{
    [Fact]
    public void TheBannerDropsRepeatsAndTheOldestOfTooManyAndYieldsToATerminalMessage()
    {
        AlertBanner banner = Piece<AlertBanner>("Banner");
        void Show(string title, AlertBanner.Priority rank = AlertBanner.Priority.State) => banner.Show(title, null, FeedbackTone.Info, rank, 0f);
        string Played()
        {
            List<string> titles = [];
            // Plays the banner until nothing is left. The zero-length Animate before each check
            // lets a waiting message come up before IsShowing is read, and a title is noted only
            // when it differs from the last one noted, so a message that stands for many frames
            // counts once.
            for (banner.Animate(0f); banner.IsShowing; banner.Animate(0f))
            {
                if (Label(banner, "titleLabel") != titles.LastOrDefault()) titles.Add(Label(banner, "titleLabel"));
                GameLoop.Advance(Time.Step);
                banner.Animate(Time.Step);
            }
            return string.Concat(titles);
        }

        Show("A");
        banner.Animate(0f);
        // A is already showing, so its repeat is dropped, as is the second C. When E arrives, B is
        // the oldest still waiting and gives way, which leaves A, C, D, E.
        foreach (char title in "ABCCDE") Show($"{title}");
        Assert.Equal("ACDE", Played());
        Show("F");
        banner.Animate(0f);
        Show("G");
        // F is showing and G is waiting, yet only T is played: a terminal message clears both.
        Show("T", AlertBanner.Priority.Terminal);
        Assert.Equal("T", Played());
    }

    [Fact]
    public void TheGapGaugeKeepsItsToneNearAThreshold()
    {
        GapGauge gauge = Piece<GapGauge>("GapGauge");
        gauge.SetGap(-10f, 60f, 0f);
        // The caption counts what is left to the limit: 60 m less the 10 m already lost.
        Assert.Equal(("-10 m", "50 m FROM BEING OUT"), (Label(gauge, "valueLabel"), Label(gauge, "captionLabel")));
        // With a limit of 100 m, Danger begins between 54 and 56 m but ends between 49 and 47 m.
        // At 49 m the tone therefore depends on where the gap came from, which stops it from
        // flickering.
        Assert.Equal("Caution Danger Danger Caution", string.Join(' ', ((float[])[54f, 56f, 49f, 47f]).Select(behind =>
        {
            gauge.SetGap(-behind, 100f, deltaTime: 10f);
            return gauge.ActiveTone;
        })));
    }

    [Fact]
    public void TheGapGaugeNamesTheGapItselfWhileItsBarGlidesAndEndsAtTheLimit()
    {
        GapGauge gauge = Piece<GapGauge>("GapGauge");
        gauge.SetOneSided(30f, 58f, losing: true, 0f);
        // The label jumps to the full 177 m, while a step of 0.02 s moves the bar by no more than
        // 5 m from its 30.
        gauge.SetOneSided(177f, 58f, losing: true, 0.02f);
        Assert.Equal("-177 m", Label(gauge, "valueLabel"));
        Assert.InRange(gauge.DisplayedMetres, 30f, 35f);

        // Between two figures it stays with one of them.
        gauge.SetOneSided(176.4f, 58f, losing: true, 0.02f);
        // 176.4 would round to 176, but it is too near the figure on show to replace it.
        Assert.Equal("-177 m", Label(gauge, "valueLabel"));
    }

    [Fact]
    public void TheGapNeverContradictsThePlaceThatIsShown()
    {
        var standing = Piece<RaceFeedbackHudView>("Feedback").Node.FindInChildren<StandingReadout>();
        string After(float seconds, int place)
        {
            GameLoop.Advance(seconds);
            standing.SetPlace(place, fieldSize: 2);
            standing.SetGap(0.1f, hidden: false);
            return $"{Label(standing, "placeLabel")[..2]} {Label(standing, "gapLabel")}";
        }

        // First place comes only 0.1 s after second and is held back, and the word GAP is held
        // back with it. After another 0.4 s both change together, so P1 never stands beside GAP.
        Assert.Equal(["P2 GAP 0.1s", "P2 GAP 0.1s", "P1 LEAD 0.1s"], [After(0.1f, place: 2), After(0.1f, place: 1), After(0.4f, place: 1)]);

        // It fades as the rival's own tag comes.
        standing.SetGap(0.1f, hidden: true);
        Assert.True(standing.ShowsGap);
        GameLoop.AdvanceFor(0.2f);
        Assert.False(standing.ShowsGap);
    }

    [Fact]
    public void JustAfterTheStartOnlyWhoPullsAwayTakesThePlayersPlace()
    {
        var standing = Piece<RaceFeedbackHudView>("Feedback").Node.FindInChildren<StandingReadout>();
        string After(int place, float metresBehind)
        {
            GameLoop.Advance(0.4f);
            standing.SetPlace(place, fieldSize: 2, settingOff: true, metresBehind);
            return Label(standing, "placeLabel")[..2];
        }

        // Each call waits 0.4 s, long enough for a change of place in ordinary driving, so here it
        // is the distance that decides: 0.1 m and 1 m behind leave the player first, 5 m does not.
        Assert.Equal(["P1", "P1", "P1", "P2"], [After(1, 0f), After(2, 0.1f), After(2, 1f), After(2, 5f)]);
    }

    [Fact]
    public void BesideItsGhostTheSignOfTheGapDoesNotFlicker()
    {
        var standing = Piece<RaceFeedbackHudView>("Feedback").Node.FindInChildren<StandingReadout>();
        string After(float seconds)
        {
            standing.SetGhostGap(seconds);
            return Label(standing, "placeLabel")[^5..];
        }

        // -0.003 rounds to zero, so it keeps the sign already shown; -0.02 is large enough to turn
        // it.
        Assert.Equal(["+0.00", "+0.00", "+0.00", "-0.02"], [After(0.002f), After(-0.003f), After(0.001f), After(-0.02f)]);
    }

    [Fact]
    public void AGapBetweenTwoFiguresDoesNotFlicker()
    {
        float shown = 0f;
        // Steady keeps its last figure in shown. From 0.6, a gap of 0.66 is too close to change it
        // and 0.68 is not; from 0.7, 0.64 stays and 0.62 goes back.
        Assert.Equal("0.6 0.6 0.6 0.7 0.7 0.6", string.Join(' ',
            ((float[])[0.64f, 0.66f, 0.64f, 0.68f, 0.64f, 0.62f]).Select(gap => HudText.Steady(ref shown, gap, step: 0.1f).ToString("0.0"))));
    }

    [Fact]
    public void TheTugBarLeansToTheLeaderAndReportsEachChangeOnce()
    {
        DriftTugBar bar = Piece<DriftTugBar>("DriftTugBar");
        int changes = 0;
        bar.PointsChanged += (_, _) => changes++;
        bar.SetScores(1000f, 0f);
        bar.SetScores(1000.2f, 0f);
        GameLoop.Advance();
        Assert.Equal(0.84f, Width(bar, "youFill") / Width(bar, "bar"), 0.005f);
        bar.SetRivalOnly(500f);
        GameLoop.Advance();
        // The one change is the first score. Neither the extra 0.2 points nor the switch to the
        // rival's score alone raises the event again, and that switch lets the rival's fill take
        // the whole bar.
        Assert.Equal((1, Width(bar, "bar")), (changes, Width(bar, "rivalFill")));
    }

    [Theory]
    [InlineData(0, -40, 0)]     // well above it
    [InlineData(0, -120, 72)]
    [InlineData(600, -120, 0)]  // beside it
    public void TheTugBarMovesBelowWhatStandsInItsPlace(float x, float bottom, float drop)
    {
        // The battle HUD is told to keep clear of a node whose bottom edge the test sets. With
        // that edge at -120 the bar comes to -139 - 72 = -211, which is 91 below it. The same 91
        // below -40 would be -131, higher than the bar's usual place, so nothing moves.
        WriteContent("Battle.xml", $"""
            <Node fill="0">
              <Node id="other" anchor="0.5 1" pivot="0.5 0" at="{x} {bottom}" size="100 300"/>
              <Use src="UI/Hud/DriftBattle" id="battle" keepClearOf="#other"/>
            </Node>
            """);
        Node battle = Assets.Load<Template>("Battle").Instantiate(Canvas.Create("Canvas").Node);
        GameLoop.Advance();
        UiRect bar = battle.FindInChildren<DriftTugBar>().Node.Rect();
        Assert.Equal(-139f - drop, bar.Position.Y, 0.01f);
        Assert.Equal(-330f - drop, battle.FindDescendant("watchRoot").Rect().Position.Y, 0.01f);
    }

    [Fact]
    public void TheScoreFadesAsTheVerdictComes()
    {
        DriftBattleHud battle = Piece<DriftBattleHud>("DriftBattle");
        Node score = battle.Node.FindDescendant("watchRoot");
        battle.CueScore(508);
        battle.ShowVerdict(new() { Result = "WIN", Scores = "", Facts = "", RetryText = "" });
        Assert.True(score.Active);
        // Counts unscaled frame time, so the wait is the same whatever the time scale is during
        // the verdict.
        for (float passed = 0f; passed < 0.15f; passed += Time.UnscaledFrame) GameLoop.Advance();
        Assert.False(score.Active);    // or it would lie across the verdict's title
    }

    [Theory, InlineData(true, UICue.VerdictWin), InlineData(false, UICue.VerdictLoss)]
    public void AVerdictIsHeard(bool won, UICue heard)
    {
        DriftBattleHud battle = Piece<DriftBattleHud>("DriftBattle");
        List<UICue> cues = [];
        UIAudio.Played += cues.Add;
        battle.ShowVerdict(new() { Result = "", Won = won, Scores = "", Facts = "", RetryText = "" });
        Assert.Equal([heard], cues);
    }

    [Fact]
    public void ACarThatRubsAlongAWallSetsOffOneAlarm()
    {
        DriftBattleHud battle = Piece<DriftBattleHud>("DriftBattle");
        List<UICue> cues = [];
        UIAudio.Played += cues.Add;
        void Pay(float after)
        {
            GameLoop.AdvanceFor(after);
            battle.ShowWallPenalty(5, Vector3.Zero, yours: true);
        }
        // The sixth hit comes 2.5 s after the first and is still silent, whereas a pause of 1.5 s
        // is enough for a new alarm. The quiet time is thus counted from the latest hit, not from
        // the last alarm.
        for (int i = 0; i < 6; i++) Pay(after: 0.5f);
        Assert.Equal([UICue.RaceAlert], cues);
        Pay(after: 1.5f);
        Assert.Equal([UICue.RaceAlert, UICue.RaceAlert], cues);
    }

    [Fact]
    public void ACompetitionShowsItsChainAndBanksIt()
    {
        DriftScorePanel panel = Piece<DriftScorePanel>("DriftScore");
        panel.Begin(target: 0);
        for (int frame = 0; frame < 60; frame++)
        {
            // A second of frames gives the figures time to reach their values before the labels
            // are read.
            GameLoop.Advance(Time.Step);
            panel.UpdateDriftScore(chainActive: true, 1250f, multiplier: 1.25f, transitions: 1, banked: 12345, bankedByWall: false);
        }
        string[] labels = ["scoreLabel", "multiplierLabel", "totalLabel", "totalCaption"];
        Assert.Equal(["+1,250", "x1.3", "12,345", "TOTAL SCORE"], labels.Select(id => Label(panel, id)));
    }

    [Fact]
    public void TheRevBarEndsAtTheThousandAboveTheRedline()
    {
        UISpeedometer meter = Piece<UISpeedometer>("Speedometer");
        meter.Show(80f, 2, 3000f, redlineRpm: 9000f);
        meter.Show(128.4f, 3, 7200f, redlineRpm: 7400f);
        // A redline of 7,400 makes the scale end at 8,000. At 7,200 rpm the normal fill covers 7
        // of 8 parts and the red one the 0.2 above 7,000. The earlier call with another redline
        // makes sure that the scale is built anew, with nine labels for 0 to 8.
        Assert.Equal(7f / 8f, Width(meter, "normalFillRect") / Width(meter, "revBarGraphic"), 0.001f);
        Assert.Equal(0.2f / 8f, Width(meter, "redFillRect") / Width(meter, "revBarGraphic"), 0.001f);
        Assert.Equal(9, meter.Node.Tree().Count(node => node.Name.StartsWith("RevLabel_")));

        RevBarGraphic bar = meter.Node.FindInChildren<RevBarGraphic>();
        var row = new Node("Row", bar.Node);
        UiRect single = new Node("Dot", row).Rect();
        row.Add<RevBarPointArranger>();
        Assert.Equal(bar.Rect.Local.PointAt(new Vector2(0.5f, 0.72f)).Y, single.LocalPosition.Y, 0.1f);
    }

    [Fact]
    public void OnlyAFreshPressHeldForASecondSkipsAndOnlyOnce()
    {
        HoldToSkip hold = default;
        // Sets the key once, then ticks ten times for each second and counts the ticks that report
        // a skip. Ten steps of 0.101 s make 1.01 s, so rounding cannot leave a full second just
        // short.
        int Skips(bool down, float seconds)
        {
            Input.SendKey(Key.Space, down);
            return Enumerable.Range(0, (int)(seconds * 10f)).Count(_ => hold.Tick(0.101f));
        }
        // The first press is already down at the first tick, so it never counts, however long it
        // lasts. The next one reaches only 0.909 s, and the last skips once although it goes on
        // for 3 s.
        Assert.Equal([0, 0, 0, 0, 1], [Skips(true, 2f), Skips(false, 0.1f), Skips(true, 0.9f), Skips(false, 0.1f), Skips(true, 3f)]);
    }

    /// <summary>
    /// A threshold belongs to the higher rating, as 799 and 800 show, and -1 means that the points
    /// earn none.
    /// </summary>
    [Theory]
    [InlineData(99, -1), InlineData(799, 0), InlineData(800, 1), InlineData(17999, 6), InlineData(18000, 7), InlineData(24000, 8)]
    public void DriftRatingsGoOnBeyondTheTable(int points, int rating) => Assert.Equal(rating, DrivingBonusFeed.RatingFor(points));

    [Fact]
    public void AMultiplierThatRisesFastSwellsWithoutAJolt()
    {
        var hud = Piece<DrivingBonusHUD>("DrivingBonus");
        var label = hud.Node.FindDescendant("multiplierLabel");
        hud.SetChainScore(100);
        float size = 1f, largest = 1f;
        for (int frame = 0; frame < 150; frame++, largest = MathF.Max(largest, size))
        {
            if (frame < 100 && frame % 5 == 0) hud.SetMultiplier(1.1f + frame * 0.02f);
            GameLoop.Advance(1 / 60f);
            // Arguments are evaluated from left to right, so the old size is compared with the new
            // one, which is stored in the same step. No frame may change it by more than about
            // 0.04, even while the multiplier rises every fifth frame.
            Assert.Equal(size, size = label.LocalScale.X, 0.04f);
        }
        Assert.Equal((1f, 1.2f), (size, MathF.Round(largest, 2)));
    }

    static T Piece<T>(string name) where T : Component =>
        Assets.Load<Template>("UI/Hud/" + name).Instantiate<T>(Canvas.Create("Canvas").Node);

    static string Label(Component piece, string id) => piece.Node.FindDescendant(id).Get<Text>().Value;

    static float Width(Component piece, string id) => piece.Node.FindDescendant(id).Rect().Width;
}
