/*
 * Checks the board of side jobs and local races: how many offers it holds, what they pay, when the
 * hot one appears and goes, and how rematches and stale offers are handled. A test plays to a
 * step, lets SideWork.Refresh fill the board, then runs offers through MapCareerEvents and
 * StoryRaceSettlement. Refresh replaces ordinary offers while TickHot looks after the hot one, and
 * the fake Clock decides what each of them sees. The offer list lives in the save and changes
 * under these calls, so loops that alter it walk over a copy.
 */
using Vantor.Story;

namespace Vantor.Tests.Story;

public sealed class SideWorkTests : CareerTest
{
    /// <summary>
    /// Read through SideWork.Data at each use, because one test replaces that data and a kept list
    /// would then be the old one.
    /// </summary>
    static List<SideWorkOffer> Offers => SideWork.Data.offers;

    /// <summary>
    /// The budget is an upper bound and not a promise, so SideCount is only checked to lie between
    /// 0 and it. Early boards hold jobs alone, and races join from drift_qf on.
    /// </summary>
    [Theory]
    [InlineData("s1.kit.stage1_workshop_job", 0, false)]
    [InlineData("s1.story.two_invitations", 1, false)]
    [InlineData("s1.cup.drift_qf", 8, true)]
    [InlineData("s1.final.kaito_battle", 15, true)]
    public void TheBoardGrowsWithTheMap(string nextStep, int budget, bool races)
    {
        PlayUpTo(nextStep);
        Assert.Equal((budget, budget > 0, races), (SideWork.SideBudget(), Offers.Count > 0, Offers.Exists(offer => !offer.IsJob)));
        Assert.InRange(SideWork.SideCount, 0, budget);
    }

    [Fact]
    public void EveryKindComesUpAndEveryOfferCanBeDriven()
    {
        // The content must be in place before the career is played, so that the first board can
        // already draw on it.
        SupplyCoursesAndStretches();
        PlayUpTo("s1.final.kaito_battle");
        HashSet<string> seen = [];
        SaveCoordinator.Transact(SaveReason.Debug, () =>
        {
            for (int round = 0; round < 40; round++)
            {
                SideWork.Refresh();
                var ordinary = Offers.FindAll(offer => !offer.hot);
                // Among ordinary offers a track shows each mode once, and no two races on a track
                // share a face. The hot offer is left out, as it may double one of them.
                Assert.Distinct(ordinary.Select(offer => (offer.trackId, SideWork.ModeOf(offer.Kind))));
                Assert.Distinct(ordinary.Where(offer => !offer.IsJob)
                    .Select(offer => (offer.trackId, DriverArtwork.UnknownFace(SideWork.FaceKey(offer.id), 0))));
                foreach (var offer in Offers.ToList())
                {
                    // Nulls may land in the set too. They do no harm, because the check after the
                    // loop only asks that the expected names are among those seen.
                    seen.UnionWith([offer.Kind.ToString(), offer.dropId, offer.regular >= 0 ? "regular" : null]);
                    AssertDrivable(offer);
                    AssertYields(offer);
                }
                // Winning comes in a loop of its own, after all the offers of this round were
                // checked against an unchanged board.
                foreach (var offer in Offers.ToList()) SeasonPlayer.Win(MapCareerEvents.BuildConfig(MapCareerEvents.Find(offer.id)));
            }
        });
        Assert.Superset(new HashSet<string>([.. Enum.GetNames<SideWorkKind>(), "house", "regular"]), seen);
        Assert.Contains(SideWork.Data.regulars, regular => regular.generation > 0);
        Assert.Contains(SideWork.Data.regulars, regular => regular.carRound > 0);
        // Far more offers than this are won in 40 rounds, so the receipts are cut back to 24.
        Assert.Equal(24, SideWork.Data.receipts.Count);
    }

    [Fact]
    public void AnAttemptIsPaidOnceAndASkippedOneLeavesNoTrace()
    {
        PlayUpTo("side work to 13");
        var (offer, before) = (ASprint(), Purse);
        StoryRaceSettlement.Settle(Start(offer.id), new() { Seconds = 90, Skipped = true });
        // A skipped race must leave no receipt either, or the proper attempt that follows could be
        // taken for one already paid.
        Assert.Equal((before, 0, 0), (Purse, offer.losses, SideWork.Data.receipts.Count));

        var race = Start(offer.id);
        StoryRaceSettlement.Settle(race, new() { Seconds = 90, BeatRivals = true });
        (var after, int paid) = (Purse, offer.silverEarned + RaceBonus.On(StoryRaceContext.LastPay));
        Assert.Equal((true, before.Stars + 1, after.Silver - before.Silver), (StoryRaceContext.LastStarAwarded, after.Stars, paid));
        StoryRaceSettlement.Settle(race, new() { Seconds = 90, BeatRivals = true });
        Assert.Equal(after, Purse);
        SideWork.Refresh();
        Assert.Null(SideWork.Offer(offer.id));
    }

    [Fact]
    public void AsAHotOfferGoesTheOthersKeepTheirPins()
    {
        PlayUpTo("s1.final.kaito_battle");
        SideWork.Refresh();
        AwaitHotSprint();
        SeasonPlayer.Win(MapCareerEvents.BuildConfig(MapCareerEvents.Find(ASprint().id)));
        SideWork.Refresh();
        SideWorkOffer[] others = [.. Offers.Where(offer => !offer.hot)];
        Assert.True(others.Length < Offers.Count);
        // The hot offer sits behind the ordinary ones. Their places in the list stay the same with
        // or without it, so pins found by slot do not shift when it goes.
        Assert.Equal(others, Offers.Take(others.Length));
    }

    [Fact]
    public void AHotWinPaysDoubleAndTheNextMustBePlayedFor()
    {
        PlayUpTo("s1.cup.drift_qf");
        Assert.Null(SideWork.HotOfferId);
        SeasonPlayer.WinSideWork();
        SideWork.TickHot();
        // The first hot offer needs a side win, but it does not come at once on the next tick.
        Assert.Null(SideWork.HotOfferId);
        SideWork.Refresh();
        AwaitHotSprint();

        var race = Start(SideWork.HotOfferId);
        // The attempt was begun in time, so although the clock has run out and shows 0, the win
        // below is still paid twice the usual total.
        Clock.Pass(SideWork.HotSeconds + 1);
        SideWork.TickHot();
        Assert.Equal(0, SideWork.HotSecondsLeft(race.SideOfferId));
        StoryRaceSettlement.Settle(race, new() { Seconds = 90, BeatRivals = true });
        Assert.Equal(2 * StoryRaceContext.LastPay.Total, StoryRaceContext.LastCashAwarded);

        // Three hours on the clock bring no new hot offer. It takes time spent playing, which the
        // next line supplies as 1500 s, or 25 minutes.
        for (int minute = 0; minute < 180; minute++) Assert.Null(TickAMinuteLater());
        Data.profile.totalPlaySeconds += 1500;
        AwaitHotSprint();

        // This one's time runs out while its race is loading. The race counts all the same, but once it is lost there is no other try.
        race = MapCareerEvents.BuildConfig(MapCareerEvents.Find(SideWork.HotOfferId));
        StoryRaceContext.Begin(race);
        Clock.Pass(SideWork.HotSeconds + 1);
        SideWork.TickHot();
        MapCareerEvents.BeginAttempt(race, null);
        Assert.True(SideWork.AttemptOpen(race));
        Assert.False(SideWork.HotOffer.hotAttempt);

        // Only what its card has promised is still paid.
        race.HotPromised = true;
        MapCareerEvents.BeginAttempt(race, "begun in time");
        Assert.True(SideWork.HotOffer.hotAttempt);
        StoryRaceSettlement.Settle(race, new() { Seconds = 90 });
        Assert.True(SideWork.IsGone(race));
    }

    [Fact]
    public void ALocalWhoWinsComesBackForARematch()
    {
        PlayUpTo("s1.final.kaito_battle");
        var lost = ASprint();
        // A value of -1 detaches the offer from the regulars, so the rival that returns later can
        // only be known by the grudge.
        lost.regular = -1;
        var rival = Start(lost.id).Opponents[0].Car;
        Lose(lost.id);
        Lose(lost.id);
        // Start runs first in the tuple, so Active is already the config it has just begun. Two
        // losses give assist tier 1 and support 1.
        Assert.Equal((1, 1f), (Start(lost.id).AssistTier, StoryRaceContext.Active.SupportLevel));
        Assert.Single(SideWork.Data.grudges);

        for (int round = 0; round < 30 && !Offers.Exists(offer => offer.grudge); round++)
        {
            SideWork.Refresh();
            // Sprints that are no rematch are dismissed to make room for one. FindAll returns a
            // new list, so Dismiss may change the board meanwhile.
            foreach (var offer in Offers.FindAll(offer => offer is { Kind: SideWorkKind.Sprint, grudge: false }))
                SideWork.Dismiss(offer.id);
        }
        var rematch = Assert.Single(Offers, offer => offer.grudge);
        // HistoryOf fills wins and losses before the later tuple parts read them. Two lost tries
        // at the same offer count as one loss in the history.
        Assert.Equal((SideHistory.Rematch, 0, 1), (SideWork.HistoryOf(rematch.id, out int wins, out int losses), wins, losses));
        // The rematch has an id of its own but takes its face from the lost offer's id, and its
        // rival drives the same car.
        Assert.Equal((lost.id, rival), (SideWork.FaceKey(rematch.id), Start(rematch.id).Opponents[0].Car));
    }

    /// <summary>
    /// The limit is exact: 1799 s away changes nothing, 1800 s replaces one offer and 28,800 s,
    /// which is eight hours, replaces two.
    /// </summary>
    [Theory]
    [InlineData(1799, 0)]
    [InlineData(1800, 1)]
    [InlineData(28_800, 2)]
    public void StaleOffersRotateOutAfterAnAbsence(int secondsAway, int rotated)
    {
        PlayUpTo("s1.cup.drift_qf");
        Offers[0].accepted = true;
        string[] before = [.. Offers.Select(offer => offer.id)];
        // Half a day passes before the first NoteActive. The 1799 row shows that this alone
        // rotates nothing, so what counts is the gap between the two calls.
        Clock.Pass(43_200);
        SideWork.NoteActive();
        Clock.Pass(secondsAway);
        SideWork.NoteActive();
        SideWork.Refresh();
        // The accepted first offer is kept, and those after it go in board order.
        Assert.Equal(before.Skip(1).Take(rotated), before.Where(id => SideWork.Offer(id) == null));
    }

    [Fact]
    public void ASaveWithHolesInItsBoardIsNoCrash()
    {
        PlayUpTo("s1.cup.drift_qf");
        // Null entries, a null list and a half-filled offer must all be survived by Refresh, and
        // the offers left must be of known kinds. Below, even a missing board has to be made anew
        // before work can be won.
        Data.story.sideWork =
            new() { offers = [null, new() { id = "side.1", kind = 3 }], passWins = [], regulars = [null], grudges = null };
        SideWork.Refresh();
        Assert.All(Offers, AssertKnown);
        Data.story.sideWork = null;
        SeasonPlayer.WinSideWork();

        static void AssertKnown(SideWorkOffer offer) => Assert.True(SideWork.KnownKind(offer.Kind));
    }

    /// <summary>
    /// The start lies at 3000 on a loop of 5000. A stop 1214 further on is long enough for a car
    /// pickup but not for a parts delivery, so the limit depends on the kind. A stop 10 behind the
    /// start is 4990 ahead, nearly a whole lap, and is refused, while one 2000 behind is 3000 ahead
    /// and fits.
    /// </summary>
    [Theory]
    [InlineData(1214, JobCourseKind.CarPickup, true)]
    [InlineData(1214, JobCourseKind.PartsDelivery, false)]
    [InlineData(-10, JobCourseKind.CarDelivery, false)]
    [InlineData(-2000, JobCourseKind.CarDelivery, true)]
    public void ALegWrapsRoundTheLoopAndMustBeWorthDriving(float stopPastStart, JobCourseKind kind, bool fits)
    {
        float leg = SideJobCourses.LegMetres(new() { loopLength = 5000 }, new() { mouthStation = 3000 }, 3000 + stopPastStart);
        Assert.Equal(fits, SideJobCourses.LegFits(leg, kind));
    }

    /// <summary>Whoever keeps losing a job gets ever more time, and may hurt the customer's car more.</summary>
    static void AssertYields(SideWorkOffer offer)
    {
        var first = MapCareerEvents.BuildConfig(MapCareerEvents.Find(offer.id));
        // The losses are set on the live offer and put back to 0 afterwards, or the race that is
        // won later would be an eased one. Offers without a clock or limit pass as well, since 0
        // >= 2 * 0 holds.
        offer.losses = 12;
        var last = MapCareerEvents.BuildConfig(MapCareerEvents.Find(offer.id));
        offer.losses = 0;
        Assert.True(last.JobClockSeconds >= 2f * first.JobClockSeconds && last.DamageLimit >= 2f * first.DamageLimit);
    }

    static void AssertDrivable(SideWorkOffer offer)
    {
        var race = MapCareerEvents.BuildConfig(MapCareerEvents.Find(offer.id));
        Assert.Null(MapCareerEvents.BlockReason(MapCareerEvents.Find(offer.id)));
        // One-way offers have a leg to drive, but only a car pickup runs against the job clock.
        Assert.Equal((offer.IsOneWay, offer.Kind == SideWorkKind.CarPickup), (race.JobLegMetres > 0, race.JobClockSeconds > 0));
        Assert.Equal((offer.IsJob, offer.reverse), (race.LoanerCar != null, race.ReverseDirection));
        Assert.InRange(offer.tier, 1, SideWork.TopTier);
        Assert.True(SideWork.TryOfferPoint(offer.Track, offer, out var point));
        // A drift battle on the track lifts the spacing rule for all its offers. Elsewhere pins
        // must be at least 260 m apart.
        if (Offers.Any(other => other.Kind == SideWorkKind.DriftBattle && other.trackId == offer.trackId)) return;
        Assert.True(SideWork.NearestPinMetres(offer.Track, point, offer) >= 260);
    }

    static SideWorkOffer ASprint() => Offers.First(offer => offer is { Kind: SideWorkKind.Sprint, hot: false });

    void AwaitHotSprint()
    {
        // The pattern also fails on null, so the loop runs both while there is no hot offer and
        // while it is of another kind or done. A day of 1440 minutes is the limit, so a hot offer
        // that never comes fails the test instead of hanging it.
        for (int minute = 0; SideWork.HotOffer is not { Kind: SideWorkKind.Sprint, done: false }; minute++)
        {
            Assert.True(minute < 24 * 60, "No hot sprint came in a whole day.");
            TickAMinuteLater();
        }
    }

    string TickAMinuteLater()
    {
        Clock.Pass(60);
        SideWork.TickHot();
        return SideWork.HotOfferId;
    }

    /// <summary>
    /// Writes the least content with which each kind of offer can come up: two parts courses, a
    /// drift battle, and places with a drop called "house", which the caller expects to see. Cargo
    /// has to exist because the courses name it as their payload, and Reload comes last so that the
    /// registry sees all of it.
    /// </summary>
    void SupplyCoursesAndStretches()
    {
        WriteContent("Cargo.xml", "<Node/>");
        foreach (var (path, station) in new[] { (PartsRunCourse.PartsRunPath, 1915), (PartsRunCourse.CollectPath, 920) })
        {
            WriteContent(path + ".xml", $"""
                <PartsRunCourse track="Tracks/Vuzezad" loaner="Trucks/KeiTruck" payloadPrefab="Cargo">
                  <PartsRunSite id="garage"/><PartsRunSite id="supplier" rawStationMetres="{station}"/>
                </PartsRunCourse>
                """);
        }
        WriteContent("DriftBattle/Test.json", """{ "stageId": "dadoruri-s2" }""");
        WriteContent(JobPlaces.LevelResourcePrefix + "Vuzezad.json", """
            {
              "loopLength": 7100,
              "places": [
                { "id": "garage", "mouthStation": 125, "stageId": "vuzezad-s1" },
                { "id": "depot", "mouthStation": 1915, "stageId": "vuzezad-s2" },
                { "id": "farm", "mouthStation": 3825, "stageId": "vuzezad-s3" },
                { "id": "terrace", "mouthStation": 5055, "stageId": "vuzezad-s3" }
              ],
              "drops": [{ "id": "house", "stopStation": 3500, "stageId": "vuzezad-s2" }]
            }
            """);
        ContentRegistry.Reload();
    }
}
