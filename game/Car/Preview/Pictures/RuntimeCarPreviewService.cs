namespace Vantor.Car.Preview;

/// <summary>
/// Where every screen gets its pictures of cars. They are drawn from the real cars, one a frame, and shared between all who ask
/// for the same. Hold the handle while the picture is shown, and show the part of it that the handle's CropUV names.
/// </summary>
public static partial class RuntimeCarPreviewService
{
    public const int StandardResolution = 512, MinDetailResolution = 128, MaxDetailResolution = 1024, DefaultGroupResolution = 256;
    public const int StagedCarCapacity = 4;

    /// <summary>How much farther back the camera stands for a row of cars, and each car's room in heights of the picture.</summary>
    public const float GroupTelephoto = 2.5f, GroupCellWidth = 1.25f;

    public static readonly Rect FullCropUV = new(0f, 0f, 1f, 1f);

    sealed class Entry(string key, CarPreviewRequest request, CarPreviewRequest[]? group)
    {
        public readonly string Key = key;
        public readonly CarPreviewRequest Request = request;
        public readonly CarPreviewRequest[]? Group = group;
        public readonly Int2 Size = PictureSize(request.Detail, group?.Length ?? 0);
        public CarPreviewSurfacePool.Lease? SurfaceLease;
        public Rect CropUV = FullCropUV;
        public Rect[]? MemberCrops;
        public int RefCount, LastReleaseFrame;
        public bool Ready, Started;
        public Action<Texture?>? Callbacks;

        /// <summary>What reads its cars and its set.</summary>
        public Task? Reading;

        public RenderTexture? Texture => SurfaceLease?.Texture;
    }

    const int DetailStep = 64;

    /// <summary>What a long list may fill of the pool; the rest is for the other pictures on its screen.</summary>
    const float ListShare = 0.8f;

    static readonly Dictionary<string, Entry> Entries = [];
    static readonly List<Entry> BakeQueue = [];

    static RuntimeCarPreviewService() => Application.LowMemory += HandleLowMemory;

    public static RuntimeCarPreviewSettings Settings => field = field.OrNull() ?? RuntimeCarPreviewSettings.LoadOrDefaults();
    public static int LeasedPhotoCount => Entries.Values.Count(entry => entry.RefCount > 0);
    public static int StageCapacity => StagedCarCapacity;

    /// <summary>Whether any picture has yet to be drawn.</summary>
    public static bool IsBusy => _bakeInFlight || BakeQueue.Count > 0;

    /// <summary>Whether one is being drawn now, or was done in this frame.</summary>
    public static bool IsDrawing => _bakeInFlight || _lastRenderFrame == Time.FrameCount;

    /// <summary>Null for a request without a car that can be drawn.</summary>
    /// <param name="onReady">Runs at once for a picture that is there already, and with null if it could not be drawn.</param>
    public static CarPreviewHandle? Acquire(in CarPreviewRequest request, Action<Texture?>? onReady) =>
        request.IsValid ? Acquire(request.CacheKey, request, null, onReady) : null;

    /// <summary>One picture of several cars side by side; see <see cref="GetMemberCropUV"/>.</summary>
    public static CarPreviewHandle? AcquireGroup(IReadOnlyList<CarPreviewRequest> requests, Action<Texture?> onReady) =>
        requests is { Count: > 0 } && requests.All(request => request.IsValid)
            ? Acquire(GroupKey(requests), requests[0], [.. requests], onReady)
            : null;

    public static string GroupKey(IReadOnlyList<CarPreviewRequest> requests) =>
        $"group:{requests.Count}" + string.Concat(requests.Select(request => $"|[{request.CacheKey}]"));

    public static Texture? GetCached(string key) => Find(key) is { Ready: true } entry ? entry.Texture : null;

    public static Rect GetCropUV(string key) => Find(key)?.CropUV ?? FullCropUV;

    public static Rect GetMemberCropUV(string key, int index) =>
        Find(key)?.MemberCrops is { } crops && index >= 0 && index < crops.Length ? crops[index] : FullCropUV;

    /// <param name="members">0 for a single car.</param>
    public static Int2 PictureSize(int detail, int members)
    {
        int side = Math.Clamp(detail, MinDetailResolution, MaxDetailResolution);
        if (members == 0) return detail < 1 ? new(StandardResolution, StandardResolution) : new(side, side);
        int height = detail < 1 ? DefaultGroupResolution : side / 2;
        return new Int2(GroupTextureWidth(height, members), height);
    }

    /// <summary>
    /// The detail at which a list can hold a picture for each of its rows at once: 0, the standard one, unless the list is long.
    /// A picture that is held is never dropped for another, so rows that do not fit would stay empty.
    /// </summary>
    /// <param name="wanted">The detail of a picture that has room enough.</param>
    public static int DetailForMany(int pictures, int wanted = StandardResolution)
    {
        float share = CarPreviewSurfacePool.BudgetBytes * ListShare;
        int side = wanted;
        while (side > MinDetailResolution && pictures * CarPreviewSurfacePool.EstimateBytes(side, side) > share) side -= DetailStep;
        return side == StandardResolution ? 0 : side;
    }

    public static int GroupTextureWidth(int resolution, int count) => (int)MathF.Round(resolution * GroupCellWidth * count);

    static Entry? Find(string key) => key == null ? null : Entries.GetValueOrDefault(key);

    static CarPreviewHandle Acquire(string key, in CarPreviewRequest request, CarPreviewRequest[]? group, Action<Texture?>? onReady)
    {
        EnsureRunner();
        if (Find(key) is not { } entry) BakeQueue.Add(Entries[key] = entry = new Entry(key, request, group));
        entry.RefCount++;

        CarPreviewHandle handle = null!;
        void Deliver(Texture? texture)
        {
            if (!handle.Released) onReady?.Invoke(texture);
        }
        Action<Texture?> callback = Deliver;
        handle = new CarPreviewHandle(key, () => Release(entry, callback));

        if (entry.Ready && EnsureSurfaceIntact(entry)) callback.Raise(entry.Texture);
        else entry.Callbacks += callback;
        return handle;
    }

    static void Release(Entry entry, Action<Texture?> callback)
    {
        entry.Callbacks -= callback;
        if (Find(entry.Key) != entry) return;
        (entry.RefCount, entry.LastReleaseFrame) = (entry.RefCount - 1, Time.FrameCount);
        if (entry is { RefCount: 0, Started: false, Ready: false }) Evict(entry);
        EvictOverBudget();
    }
}
