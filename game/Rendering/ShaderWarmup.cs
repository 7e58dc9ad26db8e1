using Vantor.Car.Look;
using Vantor.Vehicle;

namespace Vantor.Rendering;

/// <summary>What is drawn in a new player's first minutes, as <c>./tool warmup</c> recorded it.</summary>
public sealed class ShaderWarmupSet : Asset
{
    public const string Path = "Rendering/ShaderWarmup/ShaderWarmupSet";

    /// <summary>One line for each <see cref="PipelineState"/>.</summary>
    public string[] deviceStates = [];

    /// <summary>What races draw by another hour and weather, each without its look and after the numbers of <see cref="looks"/> that it is seen in.</summary>
    public string[] raceStates = [];

    /// <summary>The keywords of each look.</summary>
    public string[] looks = [];

    /// <summary>What appears in a race only once the cars are moving, as it is by a plain day.</summary>
    public string[] lateStates = [];

    /// <summary>What the menus draw only after the first minutes: the other stores, and the cars of all rivals in pictures.</summary>
    public string[] menuStates = [];

    public static PipelineState[] Recorded => [.. (Loaded?.deviceStates ?? []).Select(PipelineState.Parse)];
    public static PipelineState[] Late => [.. (Loaded?.lateStates ?? []).Select(PipelineState.Parse)];

    public static ShaderWarmupSet? Loaded => Assets.Load<ShaderWarmupSet>(Path);
}

/// <summary>Compiles shaders ahead of their first use: the recorded ones while the title shows, a race's own under its cover.</summary>
public static class ShaderWarmup
{
    const double FirstGuessMs = 8, LeastMs = 0.05, SlowMs = 30;
    const double ProbeSeconds = 0.15;
    const int Probes = 6, RaceProbes = 3, ManySlow = 4;
    const string ScreenShaders = "Shaders/UI/";
    const string LookKeywordPrefix = "VANTOR_", PointLightsKeyword = "VANTOR_POINT_LIGHTS", StageKeyword = "_VEHICLE_STAGE";

    static readonly string[] LookKeywords =
        ["VANTOR_HEADLIGHT_CUSTOM", "VANTOR_STREET_LAMPS", "VANTOR_SUNSET", "VANTOR_TREE_SHADE", "VANTOR_WET"];

    static readonly string[] LateShaders =
    [
        "Shaders/Effects/", "Shaders/Race/", "Shaders/World/ArrowStrip", "Shaders/World/GalleryShade", "Shaders/World/LightCard",
        "Shaders/Sky/Birds", ScreenShaders, "ExhaustVFX/",
    ];

    static Fields Now => SinceReset<Fields>.State;

    /// <summary>The driver knew nothing yet, so copies of the game help.</summary>
    public static bool IsShared => Now.helpers != null;
    public static bool IsDone => Now.warmed == Now.states?.Length;
    public static float Progress => IsDone ? 1f : Now.states == null ? 0f
        : (Now.warmed + (Now.helpers?.Done ?? 0f)) / (Now.states.Length + (Now.helpers?.Dealt ?? 0));

    /// <summary>
    /// Has a graphics card's driver compile while the game loads: first what lies flat on the screen, as the start's cover does, then the menus'.
    /// </summary>
    public static void Prepare()
    {
        if (!Window.IsOpen || Graphics.IsSoftware) return;
        foreach (PipelineState state in ShaderWarmupSet.Recorded.OrderBy(IsOfRace).ThenBy(state => !state.Shader.StartsWith(ScreenShaders)))
            Graphics.Prepare(state);
    }

    /// <summary>
    /// The engine's own passes and the first few states, which take long if the driver has no machine code yet. It is for the cover of the
    /// start.
    /// </summary>
    public static void Probe()
    {
        if (Window.IsOpen) Graphics.WarmSmoothing();
        // A card's driver is at them already.
        if (!Graphics.IsSoftware) return;
        double end = Time.Real + ProbeSeconds;
        do Step(0);
        while (!IsDone && Now.helpers == null && (Now.warmed < Probes || Time.Real < end));
    }

    /// <summary>Does about this much of the work, and at least one state.</summary>
    public static void Step(double budgetMs)
    {
        if (Now.states == null) Start();
        if (Now.helpers is { AreDone: false }) Graphics.PutOffFiling();
        if (IsDone || Now.helpers is { AreDone: false }) return;
        if (!Graphics.Prepare(Now.states![Now.warmed])) return;
        double stepStart = Time.Real;
        do
        {
            double before = Time.Real, workedBefore = Time.Worked;
            // Its first draw is then for the next turn.
            if (!Graphics.ReadShader(Now.states[Now.warmed])) Warm(Now.states[Now.warmed++]);
            Now.averageMs = Math.Max(LeastMs, (Time.Real - before) * 1000);
            if ((Time.Worked - workedBefore) * 1000 > SlowMs) Now.slow++;
        }
        while (!IsDone && (Time.Real - stepStart) * 1000 + Now.averageMs < budgetMs && Graphics.Prepare(Now.states[Now.warmed]));
        if (IsDone)
        {
            Log.Info($"[ShaderWarmup] Done in {Time.Real - Now.startedAt:F2}s.");
            RaceLooksHelper.StartOnce();
        }
        // The first few tell whether the driver already has them; a single slow one later says nothing. If it has not, the title's own car
        // comes first, since it is in sight.
        else if (Now.warmed >= Probes && Now.helpers == null && Now.slow >= ManySlow)
        {
            PipelineState[] left = [.. Now.states.Skip(Now.warmed).OrderBy(state => !state.Shader.Contains(StageKeyword))];
            Now.helpers = WarmupHelpers.Start(left, left.Length, isAside: true);
            // Whoever does not wait for them meets them halfway.
            left.Reverse().ToArray().CopyTo(Now.states, Now.warmed);
        }
    }

    /// <summary>Tries all that a race has spawned, also as the finish spotlight will show it, for as many frames as that takes.</summary>
    public static IEnumerator RehearseRace(Node car)
    {
        var toCome = VehicleLiteMaterials.OnceWorn(car).Concat(GhostLook.ShellOf(car)).Concat(SkyMomentEmitter.ToCome);
        Rehearsal rehearsal = Graphics.Rehearse(OfWaitingCars(car), toCome, ShaderWarmupSet.Late.Select(InThisLook), PointLightsKeyword);
        WarmupHelpers? raceHelpers = null;
        bool isWaitedFor = true;
        try
        {
            yield return null;
            while (rehearsal.IsUnderWay)
            {
                if (raceHelpers == null && rehearsal.SlowParts >= RaceProbes) raceHelpers = WarmupHelpers.Start(rehearsal.Left(), rehearsal.PartsLeft);
                rehearsal.IsHeld = raceHelpers is { AreDone: false };
                yield return null;
            }
            isWaitedFor = false;
        }
        finally
        {
            if (isWaitedFor) rehearsal.Stop();
        }
    }

    // A ghost and the rival of a drift battle are out of sight until their run.
    static IEnumerable<Renderer> OfWaitingCars(Node car) =>
        from other in Scenes.FindAll<CarController_V2>(Search.All)
        where other.Node.Parent == car.Parent && !other.Node.Active
        from renderer in other.Node.FindAllInChildren<MeshRenderer>()
        select renderer;

    /// <summary>The keywords by which the hour, the weather and the lamps change all shaders.</summary>
    public static IEnumerable<string> LookNow => LookKeywords.Where(keyword => Shader.IsGlobalKeywordOn(keyword));

    /// <summary>Smoke, marks, flares, gates, the light in galleries and parts of the HUD.</summary>
    public static bool ComesLate(PipelineState state) => Array.Exists(LateShaders, state.Shader.StartsWith);

    /// <summary>Drawn on a road: hour, weather or lamps change it, and it does not stand on a menu's stage.</summary>
    public static bool IsOfRace(PipelineState state) => LookKeywords.Any(state.Shader.Contains) && !state.Shader.Contains(StageKeyword);

    /// <summary>As it is on a day without lamps.</summary>
    public static PipelineState WithoutHour(PipelineState state) =>
        state with { Shader = string.Join(' ', state.Shader.Split(' ').Except(LookKeywords)) };

    public static PipelineState WithoutLook(PipelineState state) =>
        state with { Shader = string.Join(' ', state.Shader.Split(' ').Where(word => !word.StartsWith(LookKeywordPrefix))) };

    // Hour, weather and lamps are keywords for all shaders.
    internal static PipelineState InThisLook(PipelineState state)
    {
        string[] words = state.Shader.Split(' ');
        var looks = Assets.Load<Shader>(words[0])?.Keywords.Where(Shader.IsGlobalKeywordOn).Select(keyword => keyword.Name) ?? [];
        return state with { Shader = string.Join(' ', words.Union(looks)) };
    }

    static void Start()
    {
        Now.startedAt = Time.Real;
        Now.states = Window.IsOpen ? ShaderWarmupSet.Recorded : [];
        Log.Info(IsDone ? "[ShaderWarmup] Nothing to warm up." : $"[ShaderWarmup] Warming {Now.states.Length} pipeline states (OpenGLCore).");
    }

    static void Warm(PipelineState state) => Graphics.Warm(state, isForLater: state.Shader.Contains(LookKeywordPrefix), isAfresh: true);

    sealed class Fields
    {
        public PipelineState[] states;
        public WarmupHelpers helpers;
        public int warmed, slow;
        public double averageMs = FirstGuessMs, startedAt;
    }
}
