namespace Vantor.Engine.Tests;

public sealed class LeisureTests
{
    const int Nice = 16, Policy = 38, IdlePolicy = 5;

    /// <summary>Memory is only tidied once every thread has stopped, and one that gets no time at all cannot stop.</summary>
    [Fact]
    public async Task AThreadThatStepsBackStillGetsSomeTimeOnABusyMachine()
    {
        if (!OperatingSystem.IsLinux()) return;
        string[] state = [];
        await Leisure.Run(() => state = File.ReadAllText("/proc/thread-self/stat").Split(") ")[^1].Split(' '));
        Assert.NotEqual(IdlePolicy, int.Parse(state[Policy]));
        Assert.InRange(int.Parse(state[Nice]), 1, 10);
    }
}
