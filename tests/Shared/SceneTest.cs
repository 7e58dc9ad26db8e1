namespace Vantor.Tests;

/// <summary>
/// The base of every test that uses the engine: an empty scene, clocks at zero and a persistent folder of its own.
/// A logged error fails the test unless it was collected with <see cref="TakeErrors"/>.
/// Make nodes in the constructor, not in field initialisers: those run before the engine is reset.
/// </summary>
public abstract class SceneTest : IDisposable
{
    readonly LogCapture log = new();
    bool mounted;

    protected SceneTest()
    {
        Log.ConsoleLevel = null;
        Folders.Persistent = Path.Combine(Scratch, "persistent");
        Screen.Size = new Int2(540, 1080);
        Graphics.JoinsStills = false;
        GameLoop.Reset();
    }

    /// <summary>A folder that is deleted after the test.</summary>
    protected string Scratch { get; } = Directory.CreateTempSubdirectory("vantor-test-").FullName;

    protected string ScratchContent => Path.Combine(Scratch, "content");
    protected List<string> Warnings => log.Warnings;

    public virtual void Dispose()
    {
        GameLoop.Reset();
        if (mounted) Assets.Unmount(ScratchContent);
        log.Dispose();
        Directory.Delete(Scratch, recursive: true);
        GC.SuppressFinalize(this);
        if (log.Errors.Count > 0) Assert.Fail("Errors were logged:\n" + string.Join('\n', log.Errors.Distinct().Take(10)));
    }

    /// <summary>The errors logged so far, which then no longer fail the test.</summary>
    protected List<string> TakeErrors()
    {
        List<string> errors = log.Errors;
        log.Forget(static entry => entry.Level == LogLevel.Error);
        return errors;
    }

    /// <summary>Lays a file, named with its ending, over the game's content for this test. Returns its place on the disk.</summary>
    protected string WriteContent(string file, string text)
    {
        string path = Path.Combine(ScratchContent, file);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllText(path, text);
        if (!mounted) Assets.Mount(ScratchContent);
        mounted = true;
        Assets.Refresh(path);
        return path;
    }

    /// <summary>The bytes that the work allocates on this thread each time. Now and then the runtime itself takes some, once.</summary>
    protected static long AllocatedBy(Action work)
    {
        long least = AllocatedOnceBy(work);
        for (int again = 0; least > 0 && again < 2; again++) least = Math.Min(least, AllocatedOnceBy(work));
        return least;
    }

    protected static long AllocatedOnceBy(Action work)
    {
        long before = GC.GetAllocatedBytesForCurrentThread();
        work();
        return GC.GetAllocatedBytesForCurrentThread() - before;
    }
}
