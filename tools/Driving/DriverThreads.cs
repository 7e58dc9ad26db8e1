

namespace Vantor.Tools;

/// <summary>The processor's time that software drawing has taken so far, in milliseconds. Other work on the machine hardly counts in it.</summary>
/// <param name="Own">This thread's, which sets triangles up.</param>
/// <param name="Shading">That of all the driver's threads together.</param>
public readonly record struct DriverThreads(double Own, double Shading)
{
    static readonly string[] shadingFolders = [.. Directory.GetDirectories("/proc/self/task").Where(static folder =>
        File.ReadAllText(folder + "/comm").StartsWith("llvmpipe"))];

    public static DriverThreads Now => new(TimeOf("/proc/thread-self"), shadingFolders.Sum(TimeOf));

    static double TimeOf(string folder) => double.Parse(File.ReadAllText(folder + "/schedstat").Split(' ')[0]) / 1e6;
}
