/*
 * Plays short hand-made cutscenes, and the conversations of the authored ones, through
 * CutsceneRunner and checks when and how they end and what they leave behind. Play starts the
 * steps in a FlatWorld and lets outcomes collect the results; Run then advances the loop in frames
 * of 0.02 s, so that a test reads like a timetable. Results are read from that list, from the
 * FlatWorld's car and counters, and from global state such as Time.Scale. The two camera tests
 * pass the runner by and ask CutsceneCamera for a pose.
 */
using Vantor.Audio;
using Vantor.Cutscenes;
using Vantor.Story.Dialogue;
using static Vantor.Cutscenes.CutsceneStepKind;

namespace Vantor.Tests;

public sealed class CutsceneTests : SceneTest
{
    /// <summary>
    /// Pairs a step with the pose in which it must end. Rows that set no target end at the step's
    /// defaults, 2.4 across and -4 along. "missing site" must end like a plain move on the road,
    /// since FlatWorld knows only "yard". In "spinning" the last point (30, 20) becomes (20, 0,
    /// 20), the yard lying 10 m to the left; the last leg runs along x, which is heading 90, and
    /// the spin adds another 90 to make 180.
    /// </summary>
    static readonly Dictionary<string, (CutsceneStep Step, Vector3 End, float Heading)> Moves = new()
    {
        ["lane change"] = (new() { seconds = 4f }, new(2.4f, 0f, -4f), 0f),
        ["reversing"] = (new() { seconds = 2f, fromAlong = 3f, toAlong = -3f, toLateral = 1f }, new(1f, 0f, -3f), 0f),
        ["pulling out"] = (new() { seconds = 3f, steerToPath = true, startHold = 1f, lateralTo = 0.5f }, new(2.4f, 0f, -4f), 0f),
        ["missing site"] = (new() { seconds = 4f, fromSite = "nowhere" }, new(2.4f, 0f, -4f), 0f),
        ["backing out"] = (new()
        {
            seconds = 4f, fromSite = "yard", backSeconds = 2f, backSpot = new(-2f, -5f), backHeading = 45f,
            edgeSpot = new(5f, 0f), edgeHeading = 70f, edgeRollSpeed = 1.5f, turnAlong = 8f, toAlong = 20f,
        }, new(2.4f, 0f, 20f), 0f),
        ["spinning"] = (new()
        {
            seconds = 5f, fromSite = "yard", pathPoints = [new(0f, 0f), new(0f, 12f), new(8f, 20f), new(20f, 20f), new(30f, 20f)],
            slipDegrees = 25f, slipFrom = 0.2f, spinDegrees = 90f, impactAtEnd = true,
        }, new(20f, 0f, 20f), 180f),
    };

    readonly List<CutsceneOutcome> outcomes = [];
    readonly FlatWorld world;

    /// <summary>
    /// A field initialiser would run before the SceneTest constructor; in the body, FlatWorld
    /// creates its node after it.
    /// </summary>
    public CutsceneTests() => world = new FlatWorld();

    public static TheoryData<string> MoveNames => [.. Moves.Keys];

    [Theory, MemberData(nameof(MoveNames))]
    public void AMoveIsSmoothAndEndsWhereASkipPutsTheCar(string name)
    {
        var (step, end, heading) = Moves[name];
        step.kind = CutsceneStepKind.CarMove;
        Play(step);
        while (CutsceneRunner.IsActive)
        {
            // The first comparison is with where Play left the car, so a start pose that came a
            // frame late would count as a jump. At 0.02 s a frame the limits allow 25 m/s and 350
            // degrees a second.
            var (position, rotation) = (world.Car.Position, world.Car.Rotation);
            GameLoop.Advance(0.02f);
            Assert.True(Vector3.Distance(position, world.Car.Position) < 0.5f && Turn.Angle(rotation, world.Car.Rotation) < 7f);
        }
        AssertArrived();
        // The same step again, cut before its first frame: a skip has to put the car exactly where
        // the full move did.
        Play(step);
        CutsceneRunner.SkipCurrent();
        AssertArrived();

        void AssertArrived()
        {
            Assert.True(Vector3.Distance(end, world.Car.Position) < 0.01f, $"{world.Car.Position}");
            Assert.InRange(Maths.DeltaAngle(heading, Turn.Heading(world.Car.Forward)), -2f, 2f);
        }
    }

    [Fact]
    public void ACarThatDrivesAwayGoesOnWhileOthersAreBusyAndHoldsNobodyUp()
    {
        var leaving = new CutsceneStep { kind = CutsceneStepKind.CarMove, seconds = 1f, steerToPath = true, driveAway = true, toAlong = 0f };
        Play(leaving, new() { kind = CutsceneStepKind.Wait, seconds = 3f, withPrevious = true });
        Run(2f);
        // The move itself lasts 1 s, so by now the car has been driving on by itself for another
        // second.
        float passed = world.Car.Position.Z;
        Run(0.5f);
        Assert.True(passed > 20f && world.Car.Position.Z > passed + 10f);
        // This makes 3.1 s in all, just past the 3 s wait. The scene completes although the car is
        // still under way.
        Run(0.6f);
        Assert.Equal([CutsceneOutcome.Completed], outcomes);
    }

    [Fact]
    public void AFreezeStopsTheGameAndTheOtherSteps()
    {
        // A value other than 1 shows that the freeze puts back the scale it found and not simply
        // normal speed.
        Time.Scale = 0.5f;
        Play(new() { kind = CutsceneStepKind.Wait }, new() { kind = Freeze, seconds = 0.5f, withPrevious = true });
        Assert.Equal(0f, Time.Scale);
        // The end must fall between 1.44 and 1.54 s: half a second of freeze, then the whole of
        // the wait. Had the wait run on during the freeze, the scene would be over before the
        // first check.
        Run(1.44f);
        Assert.Empty(outcomes);
        Run(0.1f);
        Assert.Equal((CutsceneOutcome.Completed, 0.5f, 1), (Assert.Single(outcomes), Time.Scale, world.Ends));
    }

    [Fact]
    public void StepsWaitForTheirLineAndAreDroppedWithoutIt()
    {
        // Line "b" is never spoken, as its condition fails, yet the step tied to it must still
        // start once the talk passes its place. A step tied to an id that no line has is dropped
        // with a warning; otherwise its 99 s freeze would keep the scene from completing.
        DialogueLine[] lines = [new() { text = "A" }, new() { localizationId = "b", showIf = "event:never" }, new() { text = "C" }];
        Play(new() { kind = CutsceneStepKind.Dialogue, dialogue = new() { id = "talk", lines = [.. lines] } },
            new() { kind = CarFx, atLineId = "b", delay = 1f, withPrevious = true },
            new() { kind = Freeze, seconds = 99f, atLineId = "missing", withPrevious = true });
        Run(2f);
        Conversation.Press();
        // The delay of 1 s counts from the press that passed "b", not from the start of the scene:
        // nothing after 0.9 s, full throttle after 1.06 s.
        Run(0.9f);
        Assert.Equal(0f, world.Throttle);
        Run(0.16f);
        Assert.Equal(1f, world.Throttle);
        Conversation.HearOut();
        Run(1f);
        Assert.Equal([CutsceneOutcome.Completed], outcomes);
        Assert.Contains("'missing'", Assert.Single(Warnings));
    }

    [Fact]
    public void OnlyAPressThatBeganInTheSceneSkipsIt()
    {
        // Held down before the scene starts and for 1.2 s into it, longer than a skip needs, so a
        // press carried over would already have ended it.
        Input.SendKey(Key.Space, down: true);
        Play(new CutsceneStep { kind = CutsceneStepKind.Wait, seconds = 9f });
        Run(1.2f);
        Input.SendKey(Key.Space, down: false);
        Run(0.02f);
        // A new press fills the skip in about a second: half full after 0.5 s, done by 1.06 s.
        Input.SendPointer(new(0, PointerAction.Down, new Vector2(100f)));
        Run(0.5f);
        Assert.Equal(0.5f, CutsceneRunner.SkipProgress, 0.03f);
        Run(0.56f);
        Assert.Equal([CutsceneOutcome.Skipped], outcomes);
    }

    [Fact]
    public void EveryKindOfStepLetsGoWhenCutShortOrBare()
    {
        foreach (var kind in Enum.GetValues<CutsceneStepKind>())
        {
            // The empty action lets the scene run out by itself, for which the 1.3 s below leave
            // time. Extra4 has no node in FlatWorld, so the steps must also cope with a missing
            // actor.
            foreach (Action cut in new Action[] { CutsceneRunner.Abort, CutsceneRunner.SkipCurrent, () => { } })
            {
                outcomes.Clear();
                Play(new() { kind = kind, actor = CutsceneActor.Extra4, focus = CutsceneFocus.Extra4 },
                    new() { kind = CutsceneStepKind.Wait, seconds = 0.1f });
                cut();
                Run(1.3f);
                // A Goto without a target must fail in all three cases and the other kinds in
                // none; the time scale must be back at 1, even after a Freeze.
                Assert.Equal((kind == Goto, 1f), (Assert.Single(outcomes) == CutsceneOutcome.Failed, Time.Scale));
            }
        }
    }

    [Fact]
    public void AConversationAbortedFromOutsideDoesNotHoldTheScene()
    {
        Play(new CutsceneStep { kind = CutsceneStepKind.Dialogue, dialogue = DialogueDefinition.CreatePlaceholder("talk", null, "Hm.") });
        // A second scene is refused while one is running, and must not disturb it.
        Assert.False(CutsceneRunner.Play(new() { steps = [new()] }));
        DialoguePlayer.Abort();
        Run(0.04f);
        Assert.Single(outcomes);
    }

    [Fact]
    public void TheScenesConversationsAreHeardWithTheirSongs()
    {
        RadioController.InstallNow();
        foreach (CutsceneDefinition scene in Assets.LoadAll<CutsceneDefinition>("Cutscenes"))
        {
            // Without their other steps the scenes can play in the flat world, which has no track
            // and no rivals.
            Play([.. scene.steps.Where(step => step.kind is CutsceneStepKind.Dialogue or CutsceneStepKind.Music)]);
            while (CutsceneRunner.IsActive)
            {
                Run(0.1f);
                if (DialoguePlayer.Current is { Music: { } song }) Assert.Equal(song.Title, RadioController.Instance.CurrentSong?.Title);
                if (DialoguePlayer.IsPlaying) Conversation.Press();
            }
        }
    }

    [Fact]
    public void TheLensStopsBeforeAWallAndKeepsItsSubjectAboveTheBox()
    {
        var shot = new CutsceneStep { angle = 0f, height = 0.7f, frameAboveDialogue = true };
        // The wall is 1 m thick around z = 4.5, so its near face is at z = 4 and the lens has to
        // stop 0.35 m short of it.
        new Node("Wall") { Layer = Layers.Wall, Position = new(0f, 0f, 4.5f), LocalScale = new(9f, 9f, 1f) }.Add<BoxCollider>();
        Assert.True(CutsceneCamera.TryPose(shot, world, 0f, out Vector3 position, out Quaternion rotation, out float fov));
        Assert.Equal(3.65f, position.Z, 0.01f);

        var lens = new Node("Lens").Add(new Engine.Camera { fieldOfView = fov });
        lens.Node.SetPose(position, rotation);
        // The subject sits above the middle of the picture, 0.5, which leaves the lower part to
        // the dialogue box.
        Assert.Equal(0.626f, lens.WorldToViewport(Vector3.Up * shot.lookHeight).Y, 0.002f);
    }

    [Fact]
    public void InATallWindowTheLensSeesAsFarToTheSides()
    {
        Assert.Equal(HalfWidth(new Int2(540, 1080)), HalfWidth(new Int2(432, 1008)), 0.001f);

        // Half the width seen at a distance of one, from the vertical angle and the aspect. From
        // 540x1080 to 432x1008 the aspect falls from 0.5 to 0.429, so the tangent has to grow by a
        // sixth to keep the product.
        float HalfWidth(Int2 screen)
        {
            Screen.Size = screen;
            Assert.True(CutsceneCamera.TryPose(new(), world, 0f, out _, out _, out float fov));
            return MathF.Tan(fov / 2f * Maths.Deg2Rad) * screen.X / screen.Y;
        }
    }

    static void Run(float seconds)
    {
        // Rounded, because a float quotient may come out just under a whole number and lose a
        // frame.
        for (int frame = 0; frame < Maths.RoundToInt(seconds / 0.02f); frame++) GameLoop.Advance(0.02f);
    }

    void Play(params CutsceneStep[] steps) =>
        Assert.True(CutsceneRunner.PlayWithOutcome(new() { id = "test", steps = [.. steps] }, outcomes.Add, world));
}
