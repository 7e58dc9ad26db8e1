/*
 * Checks the card that stands before a race: its texts, its ratings and the car pictures it asks
 * for. A test puts its race into the static StoryRaceContext, RecordsRaceContext or VersusContext,
 * then calls Prepare to fill the card and, where the texts on screen matter, starts PlayEntrance
 * and waits. The order counts, for the card is filled from whichever context is set when Prepare
 * runs. The picture tests watch RuntimeCarPreviewService, which must not work while somebody
 * drives.
 */
using Vantor.Car.Preview;
using Vantor.Race;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Online;

namespace Vantor.Tests;

public sealed class VersusCardTests : MenuTest
{
    // As many as are read while the card stands.
    const int MostLetters = 30;

    /// <summary>
    /// One card is used for all the races in turn, so a text left over from an earlier one would be
    /// found. The last entry of a row names a text that must be absent: "YOUR BEST" from the time
    /// attack, for instance, has to be gone once a rival is there.
    /// </summary>
    [Fact]
    public void The_card_is_filled_anew_for_every_kind_of_race()
    {
        CarDefinition car = SelectionState.SelectedCar;
        var card = Scenes.Find<Vantor.UI.Race.PreRaceVersusOverlay>(Search.All);
        Player.Navigator.Host.SetFadeOverlay(1f, blocking: true);
        // Rounded to thousandths, 59.9996 seconds is a full minute. The first row therefore
        // expects "1:00.000", which a card that split off the minutes before rounding would miss.
        LocalRecords.SetBestTime(RecordKey.Current(), null, 59.9996f);
        string course = SelectionState.SelectedTrack.CourseTitle(SelectionState.SelectedStageId);
        (RaceConfig Config, string[] Shown, string Gone)[] races =
        [
            (null, ["TIME ATTACK", "YOUR BEST", "1:00.000"], "VS"),
            (new() { Opponents = [new() { Car = car, DisplayName = "Wolfgang_Amadeus" }] }, ["VS", "Wolfgang_Amadeus"], "YOUR BEST"),
            (new() { Opponents = [new() { Car = car, UnknownFace = new() }] }, ["Unknown"], "Wolfgang_Amadeus"),
            (new() { IsChase = true, Opponents = [new() { Car = car }] }, ["CHASE", "VS"], "Unknown"),
            (new() { IsDriftBattle = true, IsEndless = true, DriftRival = ContentRegistry.GetBotDriverById("Sezu") },
                ["DRIFT BATTLE", "VS", "Sezu Lovari"], "CHASE"),
            (new() { IsCustomRace = true, IsEndless = true, IsPartsRunPrototype = true, Title = "Car Pickup", ReverseDirection = true },
                ["CAR PICKUP", course], "ENDLESS"),
            (new() { IsEndless = true, MapEventId = MapCareerEvents.NitroPracticeId, Title = "The Blue Bottle" },
                ["THE BLUE BOTTLE", "Drift to fill the nitro."], "ENDLESS"),
            (new() { IsEndless = true, SideOfferId = "side", SideKind = SideWorkKind.CarPickup }, ["On time, and in one piece."], "THE BLUE BOTTLE"),
            (new() { Mode = StoryRaceMode.Delivery, TargetTime = 95f }, ["DELIVER BY", "1:35.000"], "VS"),
            (new() { Mode = StoryRaceMode.DriftTrial, TargetScore = 12500 }, ["TARGET SCORE", "12,500"], "DELIVER BY"),
        ];
        foreach ((RaceConfig config, string[] shown, string gone) in races)
        {
            // Has to come before Prepare. With null no story race is active, and the card falls
            // back to the time attack.
            StoryRaceContext.Active = config;
            card.Prepare();
            Routine entrance = card.StartRoutine(card.PlayEntrance());
            // The layout is checked only after the entrance has run to its end, when the card's
            // parts have reached their places.
            Player.WaitUntil(() => entrance.IsDone, "the entrance").CheckScreen();
            Assert.All(shown, text => Assert.Contains(text, Player.Texts));
            Assert.DoesNotContain(gone, Player.Texts);
            // The lower bound catches a race kind for which the task line stays empty, the upper
            // one a sentence too long to be read in time.
            Assert.InRange(card.Node.FindDescendant("task").Get<Text>().Value.Length, 1, MostLetters);
        }

        // The last row left a drift trial active. It is cleared so that the card takes its texts
        // from the versus race begun next.
        StoryRaceContext.Clear();
        VersusContext.Begin(car, car, SelectionState.SelectedTrack, default, reversed: false, fullLoop: true);
        card.Prepare();
        card.StartRoutine(card.PlayEntrance());
        Player.Wait(1f);
        Assert.Contains(SelectionState.SelectedTrack.ShortName.ToUpperInvariant(), Player.Texts);
    }

    /// <summary>
    /// PrepareLesson must succeed before the config is built. The teacher's name is not set here,
    /// so it has to come out of the lesson's own config.
    /// </summary>
    [Fact]
    public void The_drift_lesson_shows_its_teacher()
    {
        MapEventDefinition lesson = MapCareerEvents.Find(MapCareerEvents.DriftPracticeId);
        Assert.True(MapCareerEvents.PrepareLesson(lesson));
        StoryRaceContext.Active = MapCareerEvents.BuildConfig(lesson);
        var card = Scenes.Find<Vantor.UI.Race.PreRaceVersusOverlay>(Search.All);
        Player.Navigator.Host.SetFadeOverlay(1f, blocking: true);
        card.Prepare();
        card.StartRoutine(card.PlayEntrance());
        Player.Wait(1f);
        Assert.Contains("Derodu", Player.Texts);
        StoryRaceContext.Clear();
    }

    /// <summary>
    /// The rule decides which build is rated: stage 2 under YourBuild, the street tune stage under
    /// EqualPerformance. The expected number is worked out from the same car with the parts of that
    /// stage and rounded to a whole number, as the card shows it.
    /// </summary>
    [Theory]
    [InlineData(RecordRule.YourBuild, 2)]
    [InlineData(RecordRule.EqualPerformance, PlayerEntry.StreetTuneStage)]
    public void A_record_shows_the_ratings_of_the_build_that_is_raced(RecordRule rule, int stage)
    {
        CarDefinition car = SelectionState.SelectedCar;
        RecordsRaceContext.BeginTrackSelection();
        // Set after the track selection has begun and before Prepare, so that the card is filled
        // under this rule. No entrance is needed, since the value is read from the node and not
        // from the screen.
        RecordKey.SetRule(rule);
        var card = Scenes.Find<Vantor.UI.Race.PreRaceVersusOverlay>(Search.All);
        card.Prepare();
        float speed = CarPerformanceRatings.Evaluate(car, CarPerformanceRatingKind.Speed, CarUpgradePlan.For(car).InstalledAt(stage));
        Assert.Equal($"{MathF.Round(speed)}", card.Node.FindDescendant("soloStats").FindDescendant("value").Get<Text>().Value);
    }

    /// <summary>
    /// Seven seconds are enough for the notice about the road to come up. The last assertion proves
    /// only that it is there; that it doesn't collide with the task is left to CheckScreen.
    /// </summary>
    [Fact]
    public void A_road_that_takes_long_says_so_clear_of_the_task()
    {
        Player.Navigator.Host.SetFadeOverlay(1f, blocking: true);
        StoryRaceContext.Active =
            new() { Mode = StoryRaceMode.Battle, BattleOnStage = true, Opponents = [new() { Car = SelectionState.SelectedCar }] };
        var card = Scenes.Find<Vantor.UI.Race.PreRaceVersusOverlay>(Search.All);
        card.Prepare();
        card.StartRoutine(card.PlayEntrance());
        Player.Wait(7f).CheckScreen();
        Assert.Contains("Readying the road. It takes longer the first time.", Player.Texts);
    }

    /// <summary>
    /// Both opponents drive the same car. Once the pictures of the first Prepare are done, a second
    /// one must leave the service idle, which shows that it was served with what was already made.
    /// </summary>
    [Fact]
    public void The_rivals_of_a_chase_are_pictured_once()
    {
        RaceOpponent rival = new() { Car = SelectionState.SelectedCar };
        StoryRaceContext.Active = new() { IsChase = true, Opponents = [rival, rival] };
        var card = Scenes.Find<Vantor.UI.Race.PreRaceVersusOverlay>(Search.All);
        card.Prepare();
        Player.WaitUntil(() => !RuntimeCarPreviewService.IsBusy, "the pictures");
        card.Prepare();
        Assert.False(RuntimeCarPreviewService.IsBusy);
    }

    /// <summary>A race goes on under the card with which it starts over, and under the results of a drift match.</summary>
    [Fact]
    public void Cars_are_pictured_during_a_race_once_nobody_drives()
    {
        // Without the intro the car can be driven at once, and the service is asked while somebody
        // is at the wheel.
        GameManager.Instance.introCinematicEnabled = false;
        Assert.True(Player.Navigator.StartRace(RunTicket.ToOrigin(RunKind.Custom)));
        Player.Drive(seconds: 1f);
        CarPreviewRequest car = CarPreviewRequest.ForStockCar(SelectionState.SelectedCar);
        CarPreviewHandle onCard = RuntimeCarPreviewService.Acquire(car, null);
        Player.Wait(2f);
        // Two seconds pass without a picture, so the request is held back for as long as the
        // player drives.
        Assert.Null(onCard.Texture);

        // The full, blocking overlay is what lets the waiting request through. It is taken away
        // again before the results open, so that the second picture can't owe its arrival to it.
        Player.Navigator.Host.SetFadeOverlay(1f, blocking: true);
        Player.WaitUntil(() => onCard.Texture != null, "the card's picture");
        Player.Navigator.Host.SetFadeOverlay(0f, blocking: false);
        Player.Navigator.ShowRunResults();
        // Mirrored, the car makes a different request, which the picture just made for the card
        // does not answer.
        CarPreviewHandle inResults = RuntimeCarPreviewService.Acquire(car.Mirrored(true), null);
        Player.WaitUntil(() => inResults.Texture != null, "the results' picture");
        // The race never ended, so both pictures were made during it and not because its state had
        // changed.
        Assert.Equal(GameState.Racing, GameManager.Instance.CurrentState);
    }
}
