/*
 * Drives real stages without a player and checks the corner notes against the shape of the road.
 * Open loads a stage and attaches the scheduler to the catalog that the HUD uses, and Tick then
 * feeds it one logic step of progress and speed. UncalledBends looks for bends that have no note,
 * while FaultsOfADrive simulates a run and judges when and how often each note is shown. Both
 * yield their faults as text, so one failure lists everything that is wrong. Road, catalog and
 * scheduler are shared, so Open must come first.
 */
using Vantor.Race;
using Vantor.Track;
using Vantor.UI.Hud;

namespace Vantor.Tests;

public sealed class CornerNoteTests : SceneTest
{
    const float Step = CornerNoteSettings.LogicStep;

    readonly CornerNoteScheduler scheduler = new();
    /// <summary>
    /// Open sets the road and the catalog together, as notes are placed by distance along this very
    /// road.
    /// </summary>
    RaceTrack road;
    CornerNoteCatalog catalog;

    [Theory]
    [InlineData("vuzezad"), InlineData("dadoruri"), InlineData("akebi")]
    public void EveryCornerOfEveryStageIsCalledOnceOnItsSideAndInTime(string pass)
    {
        List<string> faults = [];
        foreach (bool reversed in (bool[])[false, true])
        {
            for (int stage = 1; stage <= 4; stage++)
            {
                Open($"{pass}-s{stage}", reversed);
                // The iterators run only while AddRange reads them, so they must be used up here,
                // before the next Open replaces road and catalog.
                faults.AddRange(UncalledBends().Concat(FaultsOfADrive()).Select(fault => $"s{stage}{(reversed ? " reversed" : "")}: {fault}"));
            }
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    [Fact]
    public void NotesRunOnIntoTheNextLapAndHideTheWrongWay()
    {
        Open("vuzezad-s1", reversed: false);
        // Starts 4 m past the end of the last corner, so the next card shown can only come from
        // the following lap. Tick wraps the growing distance.
        float at = catalog.Definitions[^1].ExitM + 4f;
        while (!Tick(at, 30f).Shown) at += 30f * Step;
        Assert.Equal(catalog.Definitions[0].EntryM, scheduler.Model.Primary.EntryM);

        // Half a metre back at each step, with negative speed, for long enough that the scheduler
        // takes it for the wrong way. A single step forward has to bring the card back.
        for (int step = 0; step < 12; step++) Tick(at -= 0.5f, -10f);
        Assert.Equal(CornerNoteSuppression.WrongWay, scheduler.Model.Suppression);
        Assert.True(Tick(at + 0.5f, 10f).Shown);
    }

    /// <summary>
    /// Steps widen with distance: 14.5 becomes 15, while 213 goes to 225 rather than 210 or 215.
    /// Nothing reads less than 5, not even a corner already passed by 3 m.
    /// </summary>
    [Theory]
    [InlineData(101.5f, 100), InlineData(48.5f, 50), InlineData(14.5f, 15), InlineData(213f, 225), InlineData(-3f, 5)]
    public void DistancesAreRoundedTheCoarserTheFurther(float metres, int shown) =>
        Assert.Equal(shown, CornerNoteScheduler.RoundToBucket(metres));

    /// <summary>
    /// Some cases lie on either side of a limit. At 150 degrees and 20 m, grade 2 is a hairpin but
    /// grade 3 keeps its number. At 90 degrees, a radius of 20 m is square and 21 m is not.
    /// </summary>
    [Theory]
    [InlineData(150f, 20f, 2, 0.4f, CornerNoteShape.Hairpin), InlineData(150f, 20f, 3, 0.3f, CornerNoteShape.Numbered)]
    [InlineData(110f, 25f, 1, 0.6f, CornerNoteShape.Acute), InlineData(90f, 20f, 3, 0.3f, CornerNoteShape.Square)]
    [InlineData(90f, 21f, 3, 0.3f, CornerNoteShape.Numbered), InlineData(30f, 300f, 6, 0.04f, CornerNoteShape.Flat)]
    public void ShapesGoByHeadingRadiusAndGrade(float heading, float radius, int grade, float severity, CornerNoteShape shape) =>
        Assert.Equal(shape, CornerNoteCatalog.ClassifyShape(heading, radius, grade, severity));

    void Open(string stage, bool reversed)
    {
        DriveSetup setup = DriveSetup.From(stage, new Arguments()) with { Reversed = reversed };
        // A drive that is already open is started anew, so only the first stage has to open the
        // scene.
        if (Scenes.Find<TestDrive>() is { } drive) drive.Start(setup);
        else TestDrive.Open(setup);
        // Advances at least once before asking, so that a spawn which has only been requested gets
        // a frame to begin.
        do GameLoop.Advance();
        while (GameManager.Instance.SpawnInProgress);
        (road, catalog) = (GameManager.Instance.Track, CornerNotesHudView.Active.Catalog);
        scheduler.Attach(catalog, road);
    }

    CornerNoteViewModel Tick(float at, float speed, float left = float.PositiveInfinity)
    {
        // Callers let the distance run past the end of the lap. Advancing by 0 brings it back into
        // range.
        float wrapped = road.AdvanceRaceDistance(at, 0f);
        scheduler.Tick(new(1, 1, 1, 0) { WrappedProgressM = wrapped, RouteSpeedMps = speed, ProgressValid = true, MetresLeft = left }, Step);
        return scheduler.Model;
    }

    /// <summary>The degrees that the road turns right, from its points alone.</summary>
    float Turn(float from, float metres)
    {
        Vector3 PointAt(float ahead)
        {
            road.GetPointAtDistance(road.AdvanceRaceDistance(from, ahead), out Vector3 point, out _, out _);
            return point.Flat;
        }
        // Adds up the angles between successive 2 m chords. For 40 m that is 20 angles, the last
        // of them using a chord that ends at 42 m.
        return Enumerable.Range(0, (int)metres / 2)
            .Sum(i => (PointAt(2 * i + 2) - PointAt(2 * i)).SignedAngle(PointAt(2 * i + 4) - PointAt(2 * i + 2), Vector3.Up));
    }

    IEnumerable<string> UncalledBends()
    {
        const float Stretch = 40f, BendDegrees = 25f;
        for (float driven = 0f; driven + Stretch < road.RaceLength; driven += Stretch)
        {
            float from = road.AdvanceRaceDistance(road.RaceStartDistance, driven), turn = Turn(from, Stretch);
            // A corner counts if it bends the same way and begins within the stretch, or began
            // before it and has not ended. One entered 10 m earlier and 30 m long gives ahead =
            // -10, which is above -30, so it counts.
            bool called = catalog.Definitions.Any(corner => corner.Direction == MathF.Sign(turn)
                && road.SignedDistanceDelta(from, corner.EntryM) is var ahead && ahead < Stretch && ahead > -corner.LengthM);
            if (MathF.Abs(turn) > BendDegrees && !called) yield return $"no note for {turn:0} degrees at {driven} m";
        }
    }

    // At the speeds that the car's own profile allows.
    IEnumerable<string> FaultsOfADrive()
    {
        const float LeastNotice = 2f, LeastNoticeOnTheLargeCard = 0.5f, Acceleration = 6f;
        TrackSpeedBakeData profile = GameManager.Instance.PlayerCar.AdaptiveTrackSpeedProfile;
        Dictionary<float, float> firstSeen = [], firstLarge = [], reached = [];
        List<float> calls = [];
        // Entry of the corner on the small card in the step before, or null if there was none.
        float? small = null;
        for (float driven = 0f, speed = 0f, time = 0f; driven < road.RaceLength; driven += speed * Step, time += Step)
        {
            float at = road.AdvanceRaceDistance(road.RaceStartDistance, driven);
            profile.TrySampleAllowedSpeed(road.DriveReversed, at, 0f, out float kmh);
            // Speed rises by at most 6 m/s each second but drops to the limit at once. The limit
            // is kept at 5 m/s or more, so the loop gets to the finish even where the profile
            // gives 0.
            speed = MathF.Min(speed + Acceleration * Step, MathF.Max(5f, kmh / 3.6f));
            foreach (CornerNoteDefinition corner in catalog.Definitions)
            {
                // Catches the entry within the stretch that this step is about to cover. Zero is
                // left out and the far end included, so neighbouring steps do not both claim it.
                if (road.SignedDistanceDelta(at, corner.EntryM) is > 0f and var ahead && ahead <= speed * Step) reached[corner.EntryM] = time;
            }
            CornerNoteViewModel model = Tick(at, speed, road.RaceLength - driven);
            // A corner on the small card may stay there or move up to the large one. If it is on
            // neither, the driver was warned of something that vanished.
            if (small is { } entry && entry != model.Primary.EntryM && entry != model.Secondary.EntryM)
                yield return $"the corner at {road.RaceDistanceFromStart(entry):0} m loses its card at {driven:0} m";
            small = model.Secondary.Shown ? model.Secondary.EntryM : null;
            if (!model.Shown) continue;
            // Only a change of corner is recorded, so a card shown for many steps is one call,
            // while going from A to B and back to A calls A twice.
            if (calls.Count == 0 || calls[^1] != model.Primary.EntryM) calls.Add(model.Primary.EntryM);
            firstLarge.TryAdd(model.Primary.EntryM, time);
            firstSeen.TryAdd(model.Primary.EntryM, time);
            if (model.Secondary.Shown) firstSeen.TryAdd(model.Secondary.EntryM, time);
        }

        foreach (float entry in firstSeen.Keys.Except(reached.Keys).Where(entry => road.RaceDistanceFromStart(entry) > road.RaceLength))
            yield return $"the corner at {road.RaceDistanceFromStart(entry):0} m is behind the finish";
        // Without corners the loop below would find no fault and the test would pass for nothing.
        if (reached.Count < 3) yield return "hardly any corners";
        foreach (CornerNoteDefinition corner in catalog.Definitions.Where(corner => reached.ContainsKey(corner.EntryM)))
        {
            string name = $"the corner at {road.RaceDistanceFromStart(corner.EntryM):0} m";
            float time = reached[corner.EntryM];
            // A count of one also means that the corner was on the large card, so both lookups in
            // the next branch have an entry.
            if (calls.Count(corner.EntryM.Equals) is not 1 and var count) yield return $"{name} is called {count} times";
            else if (time - firstSeen[corner.EntryM] < MathF.Min(time / 2f, LeastNotice)
                || time - firstLarge[corner.EntryM] < MathF.Min(time / 2f, LeastNoticeOnTheLargeCard))
                yield return $"{name} comes {time - firstSeen[corner.EntryM]:0.0} s, large {time - firstLarge[corner.EntryM]:0.0} s before";
            // The side is taken from the road's points, not from the catalog, so a wrong direction
            // there cannot confirm itself.
            if (MathF.Sign(Turn(corner.EntryM, corner.LengthM)) != corner.Direction) yield return $"{name} is called on the wrong side";
        }
    }
}
