/*
 * Checks in what order components get their hooks and how nodes live, move, load and die. Most
 * tests put one or more Probes on nodes; a Probe writes each hook it gets into the list that the
 * test shares with it, as "name.hook". GameLoop.Advance runs a frame, and Take returns what was
 * written since the last call and empties the list. Other tests look at clocks, poses, scene
 * changes and clones directly.
 */
namespace Vantor.Engine.Tests;

public sealed class LifecycleTests : SceneTest
{
    readonly List<string> calls = [];

    sealed class Probe(string name, List<string> calls, int order = 0) : Component
    {
        /// <summary>
        /// Runs after every hook and gets its name, so a test can act or throw in the middle of
        /// one.
        /// </summary>
        public Action<Probe, string> Also { get; init; }

        protected internal override int Order => order;

        protected override void OnCreate() => Note("create");
        protected override void OnEnable() => Note("enable");
        protected override void OnFirstFrame() => Note("first");
        protected override void OnPhysicsStep() => Note("step");
        protected override void OnFrame() => Note("frame");
        protected override void OnLateFrame() => Note("late");
        protected override void OnDisable() => Note("disable");
        protected override void OnDestroy() => Note("destroy");
        protected override void OnPause(bool paused) => Note("pause");
        protected override void OnQuit() => Note("quit");

        void Note(string hook)
        {
            // Written down before Also runs, so a hook that throws is still in the list.
            calls.Add($"{name}.{hook}");
            Also?.Invoke(this, hook);
        }
    }

    /// <summary>
    /// Returns the calls that end in the given text, or all of them for an empty one. The whole
    /// list is cleared, including calls that did not match.
    /// </summary>
    string Take(string hook = "")
    {
        string text = string.Join(' ', calls.Where(call => call.EndsWith(hook)));
        calls.Clear();
        return text;
    }

    [Fact]
    public void ATreeIsCreatedWholeBeforeAnyOfItIsEnabled()
    {
        var root = new Node("Root") { Active = false };
        new Node("Child", root).Add(new Probe("child", calls));
        root.Add(new Probe("root", calls));
        root.Add(new Probe("off", calls) { Enabled = false });
        Assert.Equal("", Take());
        root.Active = true;
        // Creation goes through the whole tree first, parents before children, and only then does
        // enabling begin. A disabled component is created but not enabled.
        Assert.Equal("root.create off.create child.create root.enable child.enable", Take());
    }

    [Fact]
    public void AFrameRunsItsHooksByOrderThenAge()
    {
        var node = new Node("Node");
        node.Add(new Probe("b", calls));
        node.Add(new Probe("c", calls));
        // Added last, but its order puts it before the others in every hook.
        node.Add(new Probe("a", calls, HookOrder.Input));
        Take();
        GameLoop.Advance();
        Assert.Equal("a.first b.first c.first a.step b.step c.step a.frame b.frame c.frame a.late b.late c.late", Take());
    }

    [Fact]
    public void TheFirstFrameWaitsForAComponentThatWasSwitchedOffAndComesOnce()
    {
        Probe probe = new Node("Node").Add(new Probe("p", calls));
        // Switched off, nothing comes; switched on, the first frame comes; off and on again, it
        // does not come a second time.
        foreach ((bool enabled, string expected) in new[] { (false, ""), (true, "p.first"), (false, ""), (true, "") })
        {
            probe.Enabled = enabled;
            GameLoop.Advance();
            Assert.Equal(expected, Take("first"));
        }
    }

    [Fact]
    public void DestructionWaitsForTheEndOfTheFrame()
    {
        var root = new Node("Root");
        Probe probe = new Node("Child", root).Add(new Probe("p", calls));
        // Only marks the tree: the component can still be found and goes through the rest of the
        // frame before it is disabled and destroyed.
        root.Destroy();
        Assert.Same(probe, Scenes.Find<Probe>());
        GameLoop.Advance();
        Assert.EndsWith("p.late p.disable p.destroy", Take());
        Assert.False(root.IsAlive() || probe.IsAlive() || probe.Node.IsAlive());
        Assert.Null(Scenes.Find<Probe>(Search.All));
    }

    [Fact]
    public void WhatDestroysItselfOnCreationIsNeverEnabled()
    {
        // Also runs in the destroy hook as well, so a second Destroy on a dying node must do no
        // harm. Without having been enabled, the probe gets no disable either.
        new Node("Second").Add(new Probe("p", calls) { Also = (probe, _) => probe.Node.Destroy() });
        GameLoop.Advance();
        Assert.Equal("p.create p.destroy", Take());
    }

    [Fact]
    public void AThrowingHookIsLoggedAndTheOthersRun()
    {
        var node = new Node("Node");
        // The failed assertion is what throws, and only in the frame hook.
        node.Add(new Probe("bad", calls) { Also = (_, hook) => Assert.False(hook == "frame", "boom") });
        node.Add(new Probe("good", calls));
        GameLoop.Advance();
        Assert.Equal("bad.frame good.frame", Take(".frame"));
        Assert.Contains("boom", Assert.Single(TakeErrors()));
    }

    [Fact]
    public void QuittingPausesThenTellsThenDestroys()
    {
        new Node("Node").Add(new Probe("p", calls));
        Take();
        Application.ShutDown();
        Assert.Equal("p.pause p.quit p.disable p.destroy", Take());
    }

    /// <summary>
    /// A step is 0.02 s. One second in 60 frames makes 50 steps, and 30 frames at eightfold speed
    /// make 8 s, or 400. A single frame of 5 s would need 250, but stops at 16 so that a stall does
    /// not lead to a longer one. Unscaled time counts the full 5 s all the same.
    /// </summary>
    [Theory]
    [InlineData(1f / 60, 1f, 60, 50)]
    [InlineData(0.02f, 1f, 5000, 5000)]
    [InlineData(0.02f, 0f, 10, 0)]
    [InlineData(1f / 30, 8f, 30, 400)]
    [InlineData(5f, 1f, 1, 16)]
    public void PhysicsFollowsGameTimeAndGivesUpOnAStall(float frame, float scale, int frames, int steps)
    {
        Time.Scale = scale;
        for (int i = 0; i < frames; i++) GameLoop.Advance(frame);
        Assert.Equal(steps, Time.StepCount);
        Assert.Equal(frame * frames, Time.UnscaledNow, 0.001f);
    }

    [Fact]
    public void StepsAndFramesKeepOneTimeForAsLongAsTheGameIsOpen()
    {
        // A race begins in a frame and ends in a step. Six such frames are a hair shorter than five steps.
        for (int frame = 0; frame < 60_000; frame++) GameLoop.Advance(0.01666f);
        // After some 1000 s the two clocks may differ by no more than the step under way, with 1
        // ms to spare; errors that add up would show here.
        Assert.InRange(Time.NowExact - Time.StepNow, -0.001, 0.021);
    }

    [Fact]
    public void PosesFollowParentsAndSurviveAMoveInPlace()
    {
        var parent = new Node("Parent") { Position = new Vector3(10, 0, 0), Rotation = Turn.AboutUp(90), LocalScale = new Vector3(2) };
        var child = new Node("Child", parent) { LocalPosition = Vector3.UnitZ };
        // The child's offset of 1 along z is doubled by the scale and turned to +X, so it lands at
        // 10 + 2.
        Assert.True(child.Position.Approximately(new Vector3(12, 0, 0)));
        parent.Position = Vector3.Zero;
        Assert.True(child.PointToLocal(new Vector3(4, 0, 0)).Approximately(Vector3.UnitZ));
        // Keeps the pose in the world, so the parent's turn and scale have to pass into the
        // child's own values.
        child.SetParentInPlace(null);
        Assert.True(child.Position.Approximately(new Vector3(2, 0, 0)) && child.Forward.Approximately(Vector3.UnitX));
        Assert.Equal(new Vector3(2), child.LocalScale);
    }

    [Fact]
    public void LoadingASceneSparesOnlyWhatIsKept()
    {
        WriteContent("Scenes/Next.xml", """<Node><Node id="inside"/></Node>""");
        Node kept = new("Kept"), dropped = new("Dropped");
        kept.KeepAcrossScenes();
        SceneLoad load = Scenes.LoadInBackground("Next");
        // The load finishes only while frames go by, so the wait has to run them; the time limit
        // keeps a failed load from hanging the test.
        Assert.True(SpinWait.SpinUntil(() => { GameLoop.Advance(); return load.IsDone; }, TimeSpan.FromSeconds(30)));
        Assert.Equal((true, false, "Next"), (kept.IsAlive(), dropped.IsAlive(), Scenes.ActiveName));
        // The kept node is the first root, so the loaded scene is the second.
        Assert.NotNull(Scenes.Roots[1].Find("inside"));
    }

    [Fact]
    public void AServiceThatIsKeptDoesNotKeepTheSceneThatItCameIn()
    {
        WriteContent("Scenes/First.xml", """<Node><Node id="Service"><Node id="Helper"/></Node><Node id="Splash"/></Node>""");
        WriteContent("Scenes/Second.xml", "<Node/>");
        Scenes.Load("First");
        (Node service, Node splash) = (Scenes.Roots[0].Find("Service"), Scenes.Roots[0].Find("Splash"));
        // Takes the service out of its scene's root, which is then destroyed with the splash. The
        // helper below the service has to stay alive and active.
        service.KeepAcrossScenes();
        Scenes.Load("Second");
        Assert.Equal((true, false), (service.Find("Helper").IsActiveInTree, splash.IsAlive()));
    }

    [Fact]
    public void AChildThatADestructionHookRescuesLives()
    {
        var root = new Node("Root");
        var (first, second) = (new Node("First", root), new Node("Second", root));
        // In its destroy hook the first child moves its sibling out of the tree being destroyed.
        // The sibling's turn has not come yet, so the destruction must notice that it has left.
        first.Add(new Probe("first", calls) { Also = (_, hook) => second.SetParent(hook == "destroy" ? null : root) });
        root.DestroyNow();
        Assert.True(second.IsActiveInTree);
    }

    [Fact]
    public void ARoutineDoesNotOutliveTheComponentWhoseDestructionStartedIt()
    {
        Routine routine = null;
        // Each hook starts a new routine, so the variable ends up with the one from the destroy
        // hook. Its nine steps are not run by any frame, so it can only be done because it was
        // stopped.
        var probe = new Probe("probe", calls) { Also = (self, _) => routine = self.StartRoutine(new object[9].GetEnumerator()) };
        new Node("Node").Add(probe).DestroyNow();
        Assert.True(routine.IsDone);
    }

    sealed class Badge : Component
    {
        [Authored] public Caption caption;

        public readonly record struct Caption(string Text, float Size);
    }

    [Fact]
    public void ACloneKeepsPositionalRecordsAndTheWishNeverToBeCulled()
    {
        var original = new Node("Original");
        // Caption is a record with a constructor, so the clone has to carry over both of its
        // values and not leave them at their defaults.
        original.Add(new Badge { caption = new("GT", 2) });
        original.Add(new MeshRenderer { IsNeverCulled = true });
        Node copy = original.Clone();
        Assert.Equal((new Badge.Caption("GT", 2), true), (copy.Get<Badge>().caption, copy.Get<MeshRenderer>().IsNeverCulled));
    }
}
