namespace Vantor.Rendering;

/// <summary>The shader variants of a new player's first minutes, as <c>./tool warmup</c> recorded them.</summary>
public sealed class ShaderWarmupSet : Asset
{
    public const string Path = "Rendering/ShaderWarmup/ShaderWarmupSet";

    /// <summary>Each is a shader's path and its keywords, set apart by blanks.</summary>
    public string[] variants = [];
}

/// <summary>Compiles shaders ahead of their first use: the recorded ones while the title shows, a race's own under its cover.</summary>
public static class ShaderWarmup
{
    const double FirstGuessMs = 8, LeastMs = 0.05;
    const string LookKeywordPrefix = "VANTOR_", ExhaustEffects = "ExhaustVFX/";

    static readonly string[] LateShaders =
        ["Shaders/Effects/", "Shaders/Race/", "Shaders/World/ArrowStrip", "Shaders/Sky/Birds", ExhaustEffects];

    static string[] variants;
    static int warmed;
    static double averageMs = FirstGuessMs, startedAt;

    static ShaderWarmup() => GameLoop.Resetting += () => (variants, warmed, averageMs) = (null, 0, FirstGuessMs);

    public static bool IsDone => warmed == variants?.Length;
    public static float Progress => IsDone ? 1f : variants == null ? 0f : (float)warmed / variants.Length;

    /// <summary>Does about this much of the work, and at least one variant.</summary>
    public static void Step(double budgetMs)
    {
        if (variants == null) Start();
        if (IsDone) return;
        double stepStart = Time.Real;
        do
        {
            double before = Time.Real;
            Warm(variants[warmed++].Split(' '));
            averageMs = Math.Max(LeastMs, (Time.Real - before) * 1000);
        }
        while (!IsDone && (Time.Real - stepStart) * 1000 + averageMs < budgetMs);
        if (IsDone) Log.Info($"[ShaderWarmup] Done in {Time.Real - startedAt:F2}s.");
    }

    /// <summary>Has the next frame try all that a race has spawned, also as the finish spotlight will show it.</summary>
    public static void RehearseRace(Node car) =>
        Graphics.Rehearse([.. LateComers(), .. VehicleLiteMaterials.OnceWorn(car)], "VANTOR_POINT_LIGHTS");

    // Smoke, marks, flares and gates appear only once the cars are moving.
    static IEnumerable<Material> LateComers()
    {
        foreach (string[] words in (Assets.Load<ShaderWarmupSet>(ShaderWarmupSet.Path)?.variants ?? []).Select(line => line.Split(' ')))
        {
            if (!Array.Exists(LateShaders, words[0].StartsWith) || Assets.Load<Shader>(words[0]) is not { } shader) continue;
            var material = new Material(shader);
            foreach (string keyword in words[1..].Where(keyword => !keyword.StartsWith(LookKeywordPrefix))) material.SetKeyword(keyword, true);
            yield return material;
        }
        // Which of these a car shows depends on its exhaust and its engine.
        foreach (string path in Assets.PathsIn(ExhaustEffects, ".shader")) yield return new Material(Assets.Load<Shader>(path));
    }

    static void Start()
    {
        startedAt = Time.Real;
        variants = Window.IsOpen ? Assets.Load<ShaderWarmupSet>(ShaderWarmupSet.Path)?.variants ?? [] : [];
        Log.Info(IsDone ? "[ShaderWarmup] Nothing to warm up." : $"[ShaderWarmup] Warming {variants.Length} shader variants (OpenGLCore).");
    }

    static void Warm(string[] words)
    {
        bool isForRaces = Array.Exists(words, word => word.StartsWith(LookKeywordPrefix));
        if (Assets.Load<Shader>(words[0]) is { } shader) Graphics.Warm(shader, words[1..], isForRaces);
    }
}
