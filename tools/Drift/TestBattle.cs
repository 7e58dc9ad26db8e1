using Vantor.Race;
using Vantor.Vehicle;
using static Vantor.Race.DriftBattlePrototypeController;

namespace Vantor.Tools;

/// <summary>A real drift battle, with the simple driver in the player's place.</summary>
public sealed class TestBattle
{
    /// <summary>Few frames, since nothing is drawn; the physics steps are the same.</summary>
    public const float FrameSeconds = 0.1f;

    const float GhostSearchMetres = 100f;

    /// <summary>How the player drives: by how he slides, and by the line that he holds at a place on the road.</summary>
    public sealed record Style(string Name, float Slide, Func<SimpleDriver, float> Lane = null, float Wobble = 0f)
    {
        public static readonly Style Grips = new("grip", -1f), Wobbles = new("wobble", 1f, Wobble: 1.6f), Slides = new("slide", 1f);
        public static readonly Style TakesZones = new("zones", 1f, ZoneLine.At);

        /// <summary>From the poorest show to the best.</summary>
        public static readonly Style[] All = [Grips, Wobbles, Slides, TakesZones];

        public void Steer(SimpleDriver driver)
        {
            (driver.pace, driver.cornerBias, driver.lane) = (SimpleDriver.FlatOut, Slide, Lane?.Invoke(driver) ?? 0f);
            if (Wobble > 0f && Time.Now % Wobble >= 0.5f * Wobble) driver.cornerBias = -Slide;
        }
    }

    TestBattle(TestDrive drive, DriftBattlePrototypeController battle) => (Drive, Battle) = (drive, battle);

    public TestDrive Drive { get; }
    public DriftBattlePrototypeController Battle { get; }

    public static DriftBattleSectionDefinition Section(string name) =>
        Assets.Load<DriftBattleSectionDefinition>($"{DriftBattleSectionDefinition.Folder}/{name}")
        ?? throw new UsageException($"There is no drift section \"{name}\".");

    /// <param name="rival">Null for the section's own.</param>
    /// <param name="wins">0 for a single run, as in the lesson.</param>
    public static TestBattle Open(DriveSetup setup, BotDriverDefinition rival, int wins, params DriftBattleSectionDefinition[] sections)
    {
        DriftBattlePrototypeController battle = null;
        TestDrive drive = TestDrive.Open(setup, race =>
        {
            (race.IsDriftBattle, race.IsEndless, race.PlayerLateralOffset) = (true, true, 0f);
            battle = wins > 0
                ? DriftBattlePrototypeController.CreateMatch(sections, wins, rival)
                : DriftBattlePrototypeController.Create(sections[0]);
        });
        return new TestBattle(drive, battle);
    }

    /// <summary>Goes on until something is so. Whatever the player has to drive meanwhile is driven.</summary>
    public TestBattle Until(Func<DriftBattlePrototypeController, bool> done, Style style, float limit = 300f)
    {
        var driver = Drive.Car.Node.GetOrAdd<SimpleDriver>();
        for (float seconds = 0f; !done(Battle); seconds += FrameSeconds)
        {
            if (seconds > limit) throw new InvalidOperationException($"The battle stands in {Battle.Phase} after {limit} s.");
            style.Steer(driver);
            GameLoop.Advance(FrameSeconds);
        }
        return this;
    }

    /// <summary>Drives the player's next run, and tells in each frame how many metres the rival's ghost is ahead.</summary>
    public List<float> GhostLeads(Style style)
    {
        List<float> leads = [];
        Until(battle => battle.Phase == BattlePhase.Attempt, style);
        Until(battle =>
        {
            if (battle.Phase == BattlePhase.Attempt && battle.TryGetRivalGhostPosition(out Vector3 ghost))
            {
                float player = Drive.Car.RoadDistance;
                Drive.Road.GetNearestSplinePointNear(ghost, player, out _, out _, out _, out float distance, GhostSearchMetres);
                leads.Add(distance - player);
            }
            return battle.Phase != BattlePhase.Attempt;
        }, style);
        return leads;
    }
}
