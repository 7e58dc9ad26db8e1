/*
 * Checks that a warning is still recorded when writing it to the console throws.
 */
namespace Vantor.Engine.Tests;

public sealed class LogTests : SceneTest
{
    [Fact]
    public void AConsoleThatTakesNothingStopsNobody()
    {
        TextWriter console = Console.Error;
        try
        {
            Console.SetError(new FullDisk());
            Log.ConsoleLevel = LogLevel.Info;
            Log.Warning("heard all the same");
        }
        finally
        {
            // The console and its level are shared by the whole process, so they are put back even
            // when the test fails.
            Console.SetError(console);
            Log.ConsoleLevel = null;
        }
        Assert.Equal(["heard all the same"], Warnings);
    }

    sealed class FullDisk : StringWriter
    {
        public override void WriteLine(string line) => throw new IOException("No space left on device");
    }
}
