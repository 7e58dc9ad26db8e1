/*
 * Keeps render textures in one list and reuses them by exact size. A surface is held in two ways,
 * by the leases counted on it and by the owner key of its picture, and it can be lent again only
 * when both are gone. Disposing a lease therefore leaves the picture in place until
 * ReleaseOwnership is called. Acquire destroys the longest unused free surfaces when a new one
 * would break the budget.
 */
namespace Vantor.Car.Preview;

/// <summary>Lends the textures that car pictures are drawn into, and keeps all of them together within a budget.</summary>
public static class CarPreviewSurfacePool
{
    public const long BudgetBytes = 20 << 20;

    const int BytesPerPixel = 6;

    internal sealed class Surface(RenderTexture texture)
    {
        public readonly RenderTexture Texture = texture;
        /// <summary>
        /// Fixed at creation, so the sum stays right even if the texture is destroyed elsewhere.
        /// </summary>
        public readonly long EstimatedBytes = EstimateBytes(texture.Width, texture.Height);
        public int RefCount, LastUsedFrame;

        /// <summary>The picture that it holds; null while it is nobody's.</summary>
        public string? OwnerKey;

        public bool IsFree => RefCount == 0 && OwnerKey == null;
    }

    public sealed class Lease : IDisposable
    {
        Surface? surface;

        internal Lease(Surface leased) => (surface = leased).RefCount++;

        public RenderTexture? Texture => surface?.Texture;
        public bool IsValid => Texture.IsAlive();

        /// <summary>
        /// Dropping the reference makes a second call do nothing, so the count cannot fall twice
        /// for one lease.
        /// </summary>
        public void Dispose()
        {
            surface?.RefCount -= 1;
            surface?.LastUsedFrame = Time.FrameCount;
            surface = null;
        }
    }

    static readonly List<Surface> Surfaces = [];
    static bool warnedUnsupported;

    static CarPreviewSurfacePool() => GameLoop.Resetting += () =>
    {
        // Destroys lent textures too; a lease that is still held then reports IsValid as false.
        Shutdown();
        warnedUnsupported = false;
    };

    public static long EstimatedAllocatedBytes => Surfaces.Sum(surface => surface.EstimatedBytes);

    /// <summary>
    /// Widened before multiplying, so that large sizes do not overflow an int. 640 x 360 gives
    /// 1,382,400 bytes.
    /// </summary>
    public static long EstimateBytes(int width, int height) => (long)width * height * BytesPerPixel;

    /// <summary>Null if there is no room, or the size can never be served.</summary>
    public static Lease? Acquire(string ownerKey, int width, int height)
    {
        if (Refusal(width, height) is { } refusal)
        {
            if (!warnedUnsupported) Log.Warning($"[CarPreviewSurfacePool] {refusal}; device='{Graphics.DeviceName}'");
            warnedUnsupported = true;
            return null;
        }
        // A free surface whose texture has died would otherwise match by size and be lent out.
        Surfaces.RemoveAll(surface => surface.IsFree && !surface.Texture.IsAlive());
        if ((FindReusable(width, height) ?? Create(width, height)) is not { } found) return null;
        (found.OwnerKey, found.LastUsedFrame) = (ownerKey ?? "", Time.FrameCount);
        return new Lease(found);
    }

    /// <summary>Also true for a size that can never be served, so that its request fails at once and blocks no other.</summary>
    public static bool CanFitOrReuse(int width, int height)
    {
        long taken = 0;
        // Free surfaces do not count, because Create may destroy them. With 12 MiB held and 6 MiB
        // free, a request for 8 MiB fits exactly.
        foreach (var surface in Surfaces) taken += surface.IsFree ? 0 : surface.EstimatedBytes;
        return taken + EstimateBytes(width, height) <= BudgetBytes || Refusal(width, height) != null;
    }

    /// <summary>
    /// The surface becomes free only once its last lease is disposed as well.
    /// </summary>
    public static void ReleaseOwnership(RenderTexture texture)
    {
        if (Surfaces.Find(surface => surface.Texture == texture) is not { } owned) return;
        (owned.OwnerKey, owned.LastUsedFrame) = (null, Time.FrameCount);
    }

    public static void TrimUnused() => DestroyAll(surface => surface.IsFree);

    /// <summary>
    /// Goes further than TrimUnused: it also destroys pictures that still have an owner but no
    /// lease.
    /// </summary>
    public static void DropZeroRefCached() => DestroyAll(surface => surface.RefCount == 0);

    public static void Shutdown() => DestroyAll(_ => true);

    static string? Refusal(int width, int height)
    {
        if (Math.Min(width, height) < 1 || Math.Max(width, height) > Graphics.MaxTextureSize)
            return $"Preview size {width}x{height} exceeds maxTextureSize={Graphics.MaxTextureSize}";
        return EstimateBytes(width, height) > BudgetBytes
            ? $"Preview surface {width}x{height} exceeds the {BudgetBytes >> 20} MiB pool"
            : null;
    }

    static Surface? OldestFree(Func<Surface, bool> fits) =>
        Surfaces.Where(surface => surface.IsFree && fits(surface)).MinBy(surface => surface.LastUsedFrame);

    static Surface? FindReusable(int width, int height) => OldestFree(surface => surface.Texture.SizeOf(0) == new Int2(width, height));

    static Surface? Create(int width, int height)
    {
        // Each pass destroys one free surface, so the loop ends with enough room or with none left
        // to give up.
        while (EstimatedAllocatedBytes + EstimateBytes(width, height) > BudgetBytes)
        {
            if (OldestFree(_ => true) is not { } oldest) return null;
            DestroyAll(surface => surface == oldest);
        }
        Surfaces.Add(new Surface(new RenderTexture(width, height) { Name = $"CarPreviewRT_{width}x{height}" }));
        return Surfaces[^1];
    }

    /// <summary>
    /// The condition is evaluated twice, so it must not depend on whether the texture is alive.
    /// </summary>
    static void DestroyAll(Predicate<Surface> unwanted)
    {
        foreach (var surface in Surfaces.FindAll(unwanted)) surface.Texture.OrNull()?.DestroyNow();
        Surfaces.RemoveAll(unwanted);
    }
}
