using System.ComponentModel;
using System.Diagnostics;

namespace Vantor.Rendering;

/// <summary>
/// The first race at sunset, by night or in rain would keep its cover for long, while a software driver makes machine code for the new
/// look, and the card before a race would halt for a rival's new paint. So once on each machine a copy of the game makes it ahead, while the
/// player is at other things, with what time nobody else wants.
/// </summary>
static class RaceLooksHelper
{
    const string Option = "warm-up-looks", DoneKey = "Rendering.RaceLooksWarmed";

    // Another driver, another set or other shaders need it anew.
    static string Wanted => $"{Graphics.DeviceName} {Set.menuStates.Length + Set.raceStates.Length} {Fnv.Hash32(string.Concat(ShaderTexts))}";

    static ShaderWarmupSet Set => ShaderWarmupSet.Loaded!;

    static IEnumerable<string> ShaderTexts =>
        Directory.GetFiles(Path.Combine(Folders.Content, "Shaders"), "*", SearchOption.AllDirectories).Order(StringComparer.Ordinal)
            .Select(File.ReadAllText);

    public static void StartOnce()
    {
        if (!Graphics.IsSoftware || !Window.IsOpen) return;
        string done = Preferences.GetString(DoneKey);
        // Starting a program takes longer than a frame.
        Leisure.Run(() =>
        {
            if (ShaderWarmupSet.Loaded is { raceStates.Length: > 0 } && done != Wanted) Start(Wanted);
        });
    }

    static void Start(string wanted)
    {
        try
        {
            Process copy = WarmupHelpers.StartCopy(Option, isAside: true);
            copy.EnableRaisingEvents = true;
            copy.Exited += (_, _) =>
            {
                if (copy.ExitCode == 0) MainThread.Post(() => Preferences.SetString(DoneKey, wanted));
            };
        }
        catch (Exception exception) when (exception is Win32Exception or InvalidOperationException)
        {
            Log.Warning($"[ShaderWarmup] Other hours wait for their first race: {exception.Message}");
        }
    }

    /// <summary>In that copy.</summary>
    public static bool Serve(Arguments arguments)
    {
        if (!arguments.Has(Option)) return false;
        Leisure.TakeWhole();
        WarmupHelpers.EndWithTheGame(static _ => { });
        foreach (string state in Set.menuStates) Graphics.Warm(PipelineState.Parse(state), isForLater: true);
        foreach (var (index, look) in Set.looks.Index())
        {
            string[] keywords = look.Split(' ');
            foreach (string keyword in keywords) Shader.SetGlobalKeyword(keyword, true);
            var here = Set.raceStates.Select(line => line.Split(' ', 2)).Where(words => words[0].Contains((char)('0' + index)))
                .Select(words => PipelineState.Parse(words[1]));
            foreach (PipelineState state in here.Concat(ShaderWarmupSet.Late)) Graphics.Warm(ShaderWarmup.InThisLook(state), isForLater: true);
            foreach (string keyword in keywords) Shader.SetGlobalKeyword(keyword, false);
        }
        Window.Close();
        return true;
    }
}
