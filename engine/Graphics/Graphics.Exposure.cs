namespace Vantor.Engine;

public static partial class Graphics
{
    const int MostSizesKept = 4;
    const float OversizedSide = 1400f, LeastOversize = 1.5f;

    // One of each size is kept, since making its memory anew for the next picture holds up a frame. The smallest is soonest made.
    static readonly Dictionary<Int2, RenderTexture> smoothed = [];

    /// <summary>
    /// A single picture from a camera with a target, drawn in parts, so that no frame waits for all that the driver has yet to be given.
    /// What is in view is settled by the first part; the scene's light must be set up anew for each.
    /// </summary>
    /// <param name="isSmooth">With smooth edges, which is worth it for pictures that are kept.</param>
    /// <param name="isMoving">It is drawn in every frame, and so with less care where that takes long.</param>
    public sealed class Exposure(Camera camera, bool isSmooth = false, bool isMoving = false)
    {
        readonly DrawList seen = new();
        RenderTexture? ground;
        int next;

        /// <summary>
        /// Draws for about so long, and at least one thing. True once the picture is done; the next step then begins it anew.
        /// </summary>
        public bool Step(double milliseconds)
        {
            if (!camera.Target.IsAlive()) throw new InvalidOperationException($"{camera} has no target.");
            double end = Time.Real + milliseconds / 1000;
            using Display.Hold hold = Display.Take();
            if (ground != null && next == seen.Count) (ground, next) = (null, 0);
            if (ground == null)
            {
                ground = isSmooth ? TakeSmoothed(camera.Target, isMoving ? LeastOversize : 2f) : camera.Target;
                BeforeCamera.Raise(camera);
                Gather(camera, seen);
            }
            next = DrawOn(seen, ground, next, end);
            if (next == seen.Count && isSmooth) Develop();
            if (flat is { } outer) BeginFlat(outer.Target, outer.Size);
            return next == seen.Count;
        }

        // Between two parts another picture may need one too, so it is nobody else's meanwhile.
        static RenderTexture TakeSmoothed(RenderTexture picture, float mostOversize)
        {
            // A software driver would make all its machine code once more for several samples a pixel. Twice the size gives as many,
            // but one draw over all of a large picture would then hold up its frame.
            float oversize = IsSoftware ? Math.Clamp(OversizedSide / Math.Max(picture.Width, picture.Height), LeastOversize, mostOversize) : 1f;
            Int2 size = Int2.Round((Vector2)picture.SizeOf(0) * oversize);
            return smoothed.Remove(size, out RenderTexture? taken) ? taken
                : new RenderTexture(size.X, size.Y) { Samples = IsSoftware ? 1 : SampleCount };
        }

        void Develop()
        {
            RenderTexture done = ground!;
            GpuTexture.Copy(done, camera.Target!);
            if (smoothed.Count == MostSizesKept && smoothed.Remove(smoothed.Keys.MinBy(static size => size.X * size.Y), out RenderTexture? smallest))
                smallest.DestroyNow();
            if (!smoothed.TryAdd(new Int2(done.Width, done.Height), done)) done.DestroyNow();
        }
    }
}
