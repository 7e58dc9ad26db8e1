/*
 * Plays the authored season scenes in a booted game and checks that race, menus, camera and sound
 * are handed back however a scene ends. Race scenes are set up by SceneRehearsal; the audit scene
 * builds its own set over the menus. StartingWith cuts a scene so that it opens at a chosen step,
 * which lets two tests skip at each step in turn. SkipToTheMenus and AssertAllGivenBack hold the
 * conditions that must be true afterwards.
 */
using Vantor.AI;
using Vantor.Audio;
using Vantor.Car;
using Vantor.Cutscenes;
using Vantor.Race;
using Vantor.Story.Dialogue;
using Vantor.UI.Hud;
using Vantor.UI.Race;

namespace Vantor.Tests;

public sealed class SeasonSceneTests : SceneTest
{
    const string Audit = "s1.story.perfect_apex_meeting.visit";

    readonly ScriptedPlayer player;

    /// <summary>
    /// Frames of 0.1 s keep the long scenes quick; a Wait of one second is about ten frames.
    /// </summary>
    public SeasonSceneTests() => (player = ScriptedPlayer.Boot("--screen Sample --save mid")).FrameSeconds = 0.1f;

    static GameManager Game => GameManager.Instance;

    [Theory]
    [InlineData("LowerTurnout")]
    [InlineData("VurovGrid")]
    [InlineData("s1.kit.turnout_chase.win")]
    [InlineData("s1.final.kaito_battle")]
    [InlineData("s1.final.kaito_battle.win")]
    public void ARaceSceneCanBeSkippedAtEveryStep(string id)
    {
        var scene = ContentRegistry.GetCutsceneById(id);
        SceneRehearsal.Begin(player, scene);
        // Begin leaves the race standing with its scene under way. Both the game's routines and
        // that scene are stopped, so that the loop can play its own cuts on the same track.
        Game.StopAllRoutines();
        CutsceneRunner.Abort();
        player.Settle();
        for (int steps = 1; steps <= scene.Steps.Count; steps++)
        {
            // The scene opens with this step under way.
            var cut = new CutsceneDefinition { id = id, extras = scene.extras, steps = [.. StartingWith(scene, steps - 1)] };
            var outcomes = new List<CutsceneOutcome>();
            CutsceneRunner.PlayWithOutcome(cut, outcomes.Add, new RaceCutsceneWorld(Game.Track, Game.PlayerCar, cut));
            player.Frame();
            CutsceneRunner.SkipCurrent();
            player.Frame();
            // One outcome exactly: the skip must neither be lost nor reported twice.
            Assert.Single(outcomes);
            AssertAllGivenBack();
            // A car still held by the scene's pose would not answer to the driver.
            Assert.False(Game.PlayerCar.ScriptedPoseActive);
            Assert.All(RaceSession.Instance.Entrants, entrant => Assert.True(entrant.Car.Node.FindInChildren<ProceduralEngineAudio>().Enabled));
        }
        // Covers the whole loop: no cut may have complained, the cut openings included.
        Assert.DoesNotContain(Warnings, warning => warning.StartsWith("[Cutscene]"));
    }

    [Fact]
    public void TheTurnoutHandsTheWaitingCarToTheChase()
    {
        SceneRehearsal.Begin(player, ContentRegistry.GetCutsceneById("LowerTurnout"));
        float start = Game.Track.RaceStartDistance;
        player.WaitUntil(() => DialoguePlayer.IsPlaying, "Derodu");
        Conversation.HearOut();
        new Newcomer(player).CarryOn(() => Game.CurrentState == GameState.Racing, "the chase", 60f);
        // The chase has to begin from the start line, not from wherever the scene had the car
        // waiting.
        Assert.InRange(Game.PlayerCar.RoadDistance, start, start + 20f);    // gathering speed takes some metres
        player.WaitUntil(
            () => RaceSession.Instance.Entrants.Any(entrant => entrant.Car.RoadDistance > Game.PlayerCar.RoadDistance + 8f), "the first Owl", 2f);
        AssertAllGivenBack();
    }

    [Fact]
    public void NoCaughtRivalDrivesThroughTheWinningScene()
    {
        SceneRehearsal.Begin(player, ContentRegistry.GetCutsceneById("s1.kit.turnout_chase.win"));
        player.Wait(1f);
        // A second into the scene the bots must be more than 60 m from the player's car, well out
        // of the picture.
        Assert.All(Scenes.FindAll<BotDriver>(), bot =>
            Assert.True(Vector3.Distance(bot.Node.Position, Game.PlayerCar.Node.Position) > 60f));
    }

    [Fact]
    public void AScenesOwnCarsAreGoneBeforeTheNextPicture()
    {
        SceneRehearsal.Begin(player, ContentRegistry.GetCutsceneById("s1.kit.turnout_chase.win"));
        player.Wait(1f);
        Assert.Equal(2, Scenes.FindAll<ScriptedDisplayDrive>().Count());
        CutsceneRunner.Abort();
        // Checked without a frame in between: Abort itself has to remove the cars.
        Assert.Empty(Scenes.FindAll<ScriptedDisplayDrive>());
    }

    [Fact]
    public void AfterAWinningSceneTheResultsOpenOnTheParkedField()
    {
        SceneRehearsal.Begin(player, ContentRegistry.GetCutsceneById("s1.kit.turnout_chase.win"));
        // Its first frame shows nothing of the finish any more.
        Assert.Equal(0f, RacingHudScreenView.Current.Node.FindDescendant("edges").Get<OpacityGroup>().Alpha);
        player.WaitUntil(() => DialoguePlayer.IsPlaying, "the talk");
        Conversation.HearOut();
        player.WaitUntil(() => player.Navigator.CurrentView is PostRaceScreenView, "the results");
        // The director must have composed its picture, and the camera must have no drop left over
        // from the scene.
        Assert.Equal((true, 0f), (RaceEndingDirector.Instance.Composed, Camera.Main.drop));
    }

    [Fact]
    public void TheEndingPlaysWholeBeforeTheResults()
    {
        SceneRehearsal.Begin(player, ContentRegistry.GetCutsceneById("s1.final.kaito_battle.win"));
        var heard = new List<string>();
        DialoguePlayer.DialogueFinished += Hear;
        // The limit keeps a scene that hangs from blocking the run; the checks after the loop then
        // fail.
        for (int presses = 0; presses < 500 && CutsceneRunner.IsActive; presses++)
        {
            Assert.IsNotType<PostRaceScreenView>(player.Navigator.CurrentView);
            Conversation.Press();
        }
        DialoguePlayer.DialogueFinished -= Hear;
        // The last part of each dialogue's id, in the order in which they finished; a missing or
        // repeated talk would change the list.
        Assert.Equal(["win", "count", "snow"], heard);
        player.WaitFor<PostRaceScreenView>();

        // "a.b.win" is noted as "win".
        void Hear(DialogueDefinition dialogue) => heard.Add(dialogue.Id.Split('.')[^1]);
    }

    [Theory]
    [InlineData(0f, false)]
    [InlineData(0.7f, false)]
    [InlineData(3f, true)]
    [InlineData(6f, false)]
    [InlineData(8f, false)]
    public void TheAuditGivesTheMenusBack(float after, bool abort)
    {
        var outcomes = new List<CutsceneOutcome>();
        CutsceneRunner.PlayWithOutcome(ContentRegistry.GetCutsceneById(Audit), outcomes.Add);
        player.Wait(after);
        // Without a set standing, the scene is aborted before the skip; the row at 3 s does so in
        // any case. SkipToTheMenus still expects a single Skipped, so the abort may not add an
        // outcome of its own.
        if (abort || !CutsceneRunner.StagesWorld) CutsceneRunner.Abort();
        SkipToTheMenus(outcomes);
    }

    [Fact]
    public void TheAuditCanBeSkippedAtEveryStep()
    {
        var scene = ContentRegistry.GetCutsceneById(Audit);
        for (int step = 0; step < scene.Steps.Count; step++)
        {
            var outcomes = new List<CutsceneOutcome>();
            // Built without a wipe in, so the set must already stand after the one frame below.
            CutsceneRunner.PlayWithOutcome(
                new() { id = Audit, stagingResourcePath = scene.stagingResourcePath, wipeOut = true, steps = [.. StartingWith(scene, step)] },
                outcomes.Add);
            player.Frame();
            Assert.True(CutsceneRunner.StagesWorld);
            SkipToTheMenus(outcomes);
        }
    }

    [Fact]
    public void TheCameraOfASetMovesByWhatEachFrameLasts()
    {
        const float DegreesPerSecond = 30f;
        // The camera step needs company: the 5 s wait keeps the scene going well beyond the 0.17 s
        // that are measured.
        CutsceneStep orbit = new() { kind = CutsceneStepKind.Camera, focus = CutsceneFocus.Rival1, radius = 9f, orbitSpeed = DegreesPerSecond };
        string set = ContentRegistry.GetCutsceneById(Audit).stagingResourcePath;
        CutsceneRunner.PlayWithOutcome(
            new() { stagingResourcePath = set, steps = [orbit, new() { kind = CutsceneStepKind.Wait, seconds = 5f }] }, _ => { });
        player.Frame();
        Node lens = Scenes.Find<ArrivalCutsceneWorld>().SceneCamera.Node;
        // Uneven on purpose: 0.02 s must turn the lens by 0.6 degrees and 0.05 s by 1.5, which a
        // fixed turn per frame could not do.
        foreach (float seconds in (float[])[0.02f, 0.05f, 0.02f, 0.03f, 0.05f])
        {
            float before = Turn.Heading(lens.Forward);
            GameLoop.Advance(seconds);
            Assert.Equal(DegreesPerSecond * seconds, Math.Abs(Maths.DeltaAngle(before, Turn.Heading(lens.Forward))), 0.05f);
        }
    }

    [Fact]
    public void AMissingSetFailsTheSceneAndNothingElse()
    {
        var outcomes = new List<CutsceneOutcome>();
        CutsceneRunner.PlayWithOutcome(new() { stagingResourcePath = "Nowhere", wipeIn = true, steps = [new()] }, outcomes.Add);
        player.WaitUntil(() => !CutsceneRunner.IsActive, "the scene's end").Settle();
        // The failure has to be reported once as an outcome and once as an error, and the menus
        // must be able to start a run afterwards.
        Assert.Equal((CutsceneOutcome.Failed, 1), (Assert.Single(outcomes), TakeErrors().Count));
        Assert.True(player.Navigator.CanStartRun);
    }

    /// <summary>The scene from the group of one step on, with that step and those before it in the group no longer waiting.</summary>
    static IEnumerable<CutsceneStep> StartingWith(CutsceneDefinition scene, int index)
    {
        // Searches backwards from index for the step that opens its group. With steps 2, 3 and 4
        // in one group and index 3, it finds 2: steps 2 and 3 start at once, and 4 keeps its own
        // delay.
        int opening = scene.steps.FindLastIndex(index, step => !step.withPrevious);
        return scene.Steps.Index().Skip(opening).Select(entry => entry.Index > index ? entry.Item : AtOnce(entry.Item));

        static CutsceneStep AtOnce(CutsceneStep step)
        {
            // A copy, because the steps belong to the loaded scene, and clearing their delay there
            // would change it for later use.
            var copy = new CutsceneStep();
            foreach (var field in typeof(CutsceneStep).GetFields()) field.SetValue(copy, field.GetValue(step));
            (copy.delay, copy.atLineId) = (0f, "");
            return copy;
        }
    }

    void SkipToTheMenus(List<CutsceneOutcome> outcomes)
    {
        CutsceneRunner.SkipCurrent();
        // The skip may take some frames to clear the set away, so the end is awaited before
        // anything is checked.
        player.WaitUntil(() => !CutsceneRunner.IsActive, "the scene's end").Settle();
        Assert.Equal([CutsceneOutcome.Skipped], outcomes);
        Assert.True(player.Navigator.Host.MenuCanvasVisible && Scenes.Find<ArrivalCutsceneWorld>(Search.All) == null);
        AssertAllGivenBack();
    }

    static void AssertAllGivenBack()
    {
        Assert.False(CutsceneRunner.IsActive || DialoguePlayer.IsPlaying);
        // In the menus there may be no gameplay camera, which counts as having no external shot.
        Assert.Equal((1f, null), (Time.Scale, GameManager.GameplayCamera?.ExternalShot));
        // Left active, the catcher would go on taking input meant for the game.
        Assert.False(CutsceneRunner.Host.Node.Find("CutsceneInputCatcher").Active);
    }
}
