/*
 * Goes through the story's content and checks that the names in it lead to something: events,
 * regions, dialogues, drivers, tracks, figures, job courses and badges. Each test takes whole
 * tables from MapCareerEvents, StoryMissions or ContentRegistry and asserts on each row, with
 * AssertEvent and AssertDialogue as the shared lookups. Nothing is played here, so a failure
 * points at content or at the code that reads it.
 */
using System.Text.RegularExpressions;
using Vantor.Story;

namespace Vantor.Tests.Story;

/// <summary>Every id in the story's content leads somewhere. That all of it can be reached, the walk through the season shows.</summary>
public sealed class StoryContentTests : CareerTest
{
    /// <summary>
    /// Steps of the opening that content may refer to like events. AssertEvent accepts them without
    /// asking Find, so an id missing here has to be a real event.
    /// </summary>
    static readonly string[] OpeningSteps =
    [
        MapCareerEvents.DeliveryId, MapCareerEvents.FirstRunId, MapCareerEvents.MaintenanceId, MapCareerEvents.VurovId,
        MapCareerEvents.PaintTourId,
    ];

    /// <summary>
    /// The words allowed before the colon in a TriggerScenes entry. A new trigger has to be added
    /// here as well.
    /// </summary>
    static readonly string[] Triggers = ["run_start", "demonstration_complete", "charge_ready", "nitro_activated", "win", "loss"];

    [Fact]
    public void EveryEventNamesThingsThatExist()
    {
        // Counting distinct ids catches both an id used twice and an event that was dropped on
        // loading, as either makes the count fall short.
        Assert.Equal(ContentRegistry.CareerEvents.Length, MapCareerEvents.All.Select(pin => pin.Id).Distinct().Count());
        // The first run is appended because its id must not be claimed as a star source by any
        // event, or two stars would share one source.
        Assert.Distinct(MapCareerEvents.All.Where(pin => pin.GivesStar).Select(pin => pin.StarSource).Append(MapCareerEvents.FirstRunId));
        Assert.All(MapCareerEvents.All, pin =>
        {
            Assert.All([.. pin.RequiresEvents, .. pin.RequiresAnyEvents, .. pin.ShownAfterEvents], AssertEvent);
            Assert.All(
                [pin.PinRegion, .. pin.RequiresRegions, .. pin.GrantsRegions], id => Assert.NotNull(MapCareerEvents.RegionTrack(id)));
            // An entry has the form trigger:dialogue, so part 1 is looked up here and part 0 is
            // held against Triggers on the next line.
            Assert.All([.. pin.Scenes, .. pin.AfterScenes, .. pin.TriggerScenes.Select(entry => entry.Split(':')[1])], AssertDialogue);
            Assert.All(pin.TriggerScenes, entry => Assert.Contains(entry.Split(':')[0], Triggers));
            // "local" stands for a generated rival and has no driver asset to find.
            Assert.All(pin.Opponents.Where(name => name != "local"), name => Assert.NotNull(MapCareerEvents.DriverByAssetName(name)));
            Assert.True(ContentRegistry.GetCharacterById(pin.SpeakerId) != null, $"{pin.Id} has no speakerId");
            Assert.NotNull(MapCareerEvents.FaceCharacter(pin));
        });
    }

    [Fact]
    public void EveryRaceCanBeSetUpWithItsOwnDriversAndProfile()
    {
        var events = MapCareerEvents.All.Where(pin => pin is { NoRace: false, Kind: not (MapEventKind.Collect or MapEventKind.PartsRun) });
        // Index pairs each stage with its position in the whole mission. It must come before the
        // filter, or the race stages would be numbered among themselves.
        var stages = from mission in StoryMissions.Missions
                     from stage in mission.Stages.Index()
                     where stage.Item.Type == MissionStageType.Race
                     select RaceConfigFactory.FromMissionStage(mission, stage.Item, stage.Index);
        Assert.All(events.Select(MapCareerEvents.BuildConfig).Concat(stages), race =>
        {
            Assert.True(race.UseFullLoop || race.Track.FindStage(race.TrackStageId) != null);
            if (!string.IsNullOrEmpty(race.FinishAtEndOf))
                Assert.True(RaceCycle.JoinedStageMetres(race.Track, race.TrackStageId, race.FinishAtEndOf) > 0);
            Assert.All(race.Opponents, opponent => Assert.True(race.IsDrivingTutorial || opponent.Difficulty.Name.Contains('.')));
        });
        // Both queries are lazy, so the configs are only built while Assert.All runs. Warnings can
        // therefore be checked only after it.
        Assert.Empty(Warnings);
    }

    [Fact]
    public void EveryLineHasItsSpeakerItsNamesAndItsCondition()
    {
        Assert.All(StoryMissions.Missions.SelectMany(mission => mission.Stages), stage =>
            Assert.True(stage.Type != MissionStageType.Dialogue || stage.Dialogue != null, stage.StageId));
        Assert.All(ContentRegistry.BotDrivers, driver => Assert.Equal((driver.Name, true), (driver.Id, driver.PreferredCar != null)));
        Assert.All(ContentRegistry.Dialogues.SelectMany(dialogue => dialogue.Lines), line =>
        {
            // Names and key hints are filled in first and {PLAYER} is then taken out, so any brace
            // still left belongs to a placeholder that nothing resolves.
            Assert.DoesNotContain("{", TutorialWords.NameKeys(ContentLocalization.ResolveNames(line.Text)).Replace("{PLAYER}", ""));
            Assert.True(line.Mood.Length == 0 || Assets.Exists(line.Speaker.FigurePath(line.Mood)), $"{line.Speaker?.Id}.{line.Mood}");
            // Takes each id from after "event:" up to the next &. A line without such a term has
            // no matches and passes.
            Assert.All(Regex.Matches(line.ShowIf, "event:([^&]+)"), term => AssertEvent(term.Groups[1].Value));
        });
    }

    [Fact]
    public void JobsAndBadgesHaveWhatTheyNeed()
    {
        Assert.All(JobCourseTable.Instance.courses, row =>
        {
            Assert.NotNull(row.Track);
            // The return leaves only this row's check. Rows without a payload kind need a track
            // but no prefab or loaner.
            if (!row.TryPayloadKind(out var payload)) return;
            // A prefab may leave its track out, and the row's own then counts. If it names one, it
            // must be the same.
            Assert.Equal((payload, row.Track), (row.CoursePrefab.JobKind, row.CoursePrefab.Track ?? row.Track));
            Assert.NotNull(row.CoursePrefab.Loaner);
        });
        Assert.Distinct(BadgeCatalog.All.Select(badge => badge.Code));
        Assert.All(BadgeCatalog.All, badge => Assert.True(badge is { RowSprite: not null, CaseSprite: not null }));
        // A key names a track and two stages, as in vuzezad.s1+s2, each with a single digit.
        Assert.All(ChaseRoutes.All, route => Assert.Matches(@"^\w+\.s\d\+s\d$", route.Key));
        // Assert.All passes on an empty list, so this makes sure that there were routes to check.
        Assert.NotEmpty(ChaseRoutes.All);
    }

    static void AssertEvent(string id) => Assert.True(OpeningSteps.Contains(id) || MapCareerEvents.Find(id) != null, id);

    static void AssertDialogue(string id) => Assert.NotEmpty(ContentRegistry.GetDialogueById(id).Lines);
}
