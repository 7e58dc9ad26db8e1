namespace Vantor.Rendering;

/// <summary>What is drawn in a new player's first minutes, as <c>./tool warmup</c> recorded it.</summary>
public sealed class ShaderWarmupSet : Asset
{
    public const string Path = "Rendering/ShaderWarmup/ShaderWarmupSet";

    /// <summary>One line for each <see cref="PipelineState"/>.</summary>
    public string[] deviceStates = [];

    /// <summary>What appears in a race only once the cars are moving, as it is by a plain day.</summary>
    public string[] lateStates = [];

    public static PipelineState[] Recorded => [.. (Loaded?.deviceStates ?? []).Select(PipelineState.Parse)];
    public static PipelineState[] Late => [.. (Loaded?.lateStates ?? []).Select(PipelineState.Parse)];

    static ShaderWarmupSet Loaded => Assets.Load<ShaderWarmupSet>(Path);
}

/// <summary>Compiles shaders ahead of their first use: the recorded ones while the title shows, a race's own under its cover.</summary>
public static class ShaderWarmup
{
    const double FirstGuessMs = 8, LeastMs = 0.05, SlowMs = 15;
    const int Probes = 6;
    const string LookKeywordPrefix = "VANTOR_";

    static readonly string[] LateShaders =
        ["Shaders/Effects/", "Shaders/Race/", "Shaders/World/ArrowStrip", "Shaders/Sky/Birds", "Shaders/UI/", "ExhaustVFX/"];

    static PipelineState[] states;
    static WarmupHelpers helpers;
    static int warmed;
    static double averageMs = FirstGuessMs, startedAt;

    static ShaderWarmup() => GameLoop.Resetting += () => (states, helpers, warmed, averageMs) = (null, null, 0, FirstGuessMs);

    public static bool IsDone => warmed == states?.Length;
    public static float Progress => IsDone ? 1f : states == null ? 0f : (warmed + (helpers?.Done ?? 0f)) / (states.Length * (helpers == null ? 1 : 2));

    /// <summary>Does about this much of the work, and at least one state.</summary>
    public static void Step(double budgetMs)
    {
        if (states == null) Start();
        if (IsDone || helpers is { AreDone: false }) return;
        double stepStart = Time.Real;
        do
        {
            double before = Time.Real;
            Warm(states[warmed++]);
            averageMs = Math.Max(LeastMs, (Time.Real - before) * 1000);
        }
        while (!IsDone && (Time.Real - stepStart) * 1000 + averageMs < budgetMs);
        if (IsDone) Log.Info($"[ShaderWarmup] Done in {Time.Real - startedAt:F2}s.");
        // The first few tell whether the driver already has them.
        else if (warmed >= Probes && helpers == null && averageMs > SlowMs) helpers = WarmupHelpers.Start();
    }

    /// <summary>Has the next frame try all that a race has spawned, also as the finish spotlight will show it.</summary>
    public static void RehearseRace(Node car) =>
        Graphics.Rehearse(VehicleLiteMaterials.OnceWorn(car), ShaderWarmupSet.Late.Select(InThisLook), "VANTOR_POINT_LIGHTS");

    /// <summary>Smoke, marks, flares, gates and parts of the HUD.</summary>
    public static bool ComesLate(PipelineState state) => Array.Exists(LateShaders, state.Shader.StartsWith);

    public static PipelineState WithoutLook(PipelineState state) =>
        state with { Shader = string.Join(' ', state.Shader.Split(' ').Where(word => !word.StartsWith(LookKeywordPrefix))) };

    // Hour, weather and lamps are keywords for all shaders.
    static PipelineState InThisLook(PipelineState state)
    {
        string[] words = state.Shader.Split(' ');
        var looks = Assets.Load<Shader>(words[0])?.Keywords.Where(Shader.IsGlobalKeywordOn).Select(keyword => keyword.Name) ?? [];
        return state with { Shader = string.Join(' ', words.Union(looks)) };
    }

    static void Start()
    {
        startedAt = Time.Real;
        states = Window.IsOpen ? ShaderWarmupSet.Recorded : [];
        Log.Info(IsDone ? "[ShaderWarmup] Nothing to warm up." : $"[ShaderWarmup] Warming {states.Length} pipeline states (OpenGLCore).");
    }

    static void Warm(PipelineState state) => Graphics.Warm(state, isForLater: state.Shader.Contains(LookKeywordPrefix));
}
