namespace Vantor.App;

/// <summary>Where a measuring harness may step into the start. The game as it is played has none.</summary>
public static class BenchmarkRunner
{
    public static bool HoldsBoot => false;

    public static bool SplashProbeHasFlag(string flag) => false;
}
