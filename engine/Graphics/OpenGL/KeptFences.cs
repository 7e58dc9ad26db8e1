using Silk.NET.OpenGL;

namespace Vantor.Engine;

/// <summary>
/// A software driver frees what belongs to a piece of the picture once its last thread says that it is done, a moment before that thread
/// lets go of it. On a busy machine the moment can last, and the thread then writes into memory that is somebody else's by now, which
/// sooner or later ends the game. What a fence stands for stays, so each piece has one for longer than any thread is held up.
/// </summary>
static class KeptFences
{
    const double Seconds = 2;

    // Room for all that frames make in that time, so that they allocate nothing.
    static readonly Queue<(nint Fence, double MadeAt)> kept = new(capacity: 4096);

    /// <summary>
    /// For the piece that was handed over last. Nobody may ask this fence how far it is: with a yes the driver drops what it keeps.
    /// </summary>
    public static void Add()
    {
        while (kept.TryPeek(out var oldest) && Time.Real - oldest.MadeAt > Seconds) Gpu.Gl.DeleteSync(kept.Dequeue().Fence);
        kept.Enqueue((Gpu.Gl.FenceSync(SyncCondition.SyncGpuCommandsComplete, SyncBehaviorFlags.None), Time.Real));
    }
}
