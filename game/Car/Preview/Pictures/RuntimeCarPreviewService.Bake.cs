using System.Diagnostics;
using Vantor.UI.Framework;
using Vantor.Vehicle;

namespace Vantor.Car.Preview;

// Takes one picture, with its work spread over frames.
public static partial class RuntimeCarPreviewService
{
    /// <summary>Once a frame's steps have taken longer, the rest waits for the next one.</summary>
    const double QuickMilliseconds = 4, UnseenMilliseconds = 25;

    /// <summary>How long a frame waits for what is read for a picture. It has little else to do, and frames may pass faster than any screen shows them.</summary>
    internal const int PatienceMilliseconds = 2;

    /// <summary>A cover stays for so long at most until the pictures behind it are there.</summary>
    const float MostUnseenSeconds = 0.4f;

    static int _lastRenderFrame = -1;

    /// <summary>How much of a frame pictures may take. Nobody sees a frame take long under a cover.</summary>
    internal static double PartMilliseconds => IsUnseen ? UnseenMilliseconds : QuickMilliseconds;

    static bool IsUnseen => MenuNavigator.Instance is { Host.HidesAll: true };

    /// <summary>For a cover that is about to lift: the first pictures of a kind take longest, and would hold up the frames after it.</summary>
    public static IEnumerator FinishUnseen()
    {
        float since = Time.UnscaledNow;
        while (IsBusy && Time.UnscaledNow - since < MostUnseenSeconds) yield return null;
    }

    static IEnumerator Bake(Entry entry)
    {
        while (!IsRead(entry)) yield return null;
        yield return Settle(entry, entry.Request);

        CarController_V2? car = null;
        bool going = true;
        long began = Stopwatch.GetTimestamp();
        foreach (Action step in (Action[])
            [() => Rig.ReadySet(entry.Request), () => car = Rig.Fit(entry.Request), () => Rig.Dress(car!, entry.Request)])
        {
            going = going && Attempt(entry, step);
            if (Stopwatch.GetElapsedTime(began).TotalMilliseconds < PartMilliseconds) continue;
            car?.Node.Active = false;
            yield return null;
            began = Stopwatch.GetTimestamp();
        }
        yield return Expose(entry, going, began, () => entry.CropUV = Rig.Aim(car!, entry.Request, entry.Texture));
    }

    /// <summary>One car a frame, then the picture. It stops as soon as nobody waits for it.</summary>
    static IEnumerator BakeGroupOverFrames(Entry entry, CarPreviewRequest[] group)
    {
        while (!IsRead(entry)) yield return null;
        var cars = new List<CarController_V2>();
        void StageNext() => cars.Add(Rig.StageInRow(group[cars.Count], cars.Count, group.Length));
        bool going = true;
        while (going && cars.Count < group.Length && entry.RefCount > 0)
        {
            yield return Settle(entry, group[cars.Count]);
            going = Attempt(entry, StageNext);
            yield return null;
        }
        bool staged = cars.Count == group.Length && entry.RefCount > 0;
        yield return Expose(entry, staged, Stopwatch.GetTimestamp(), () => entry.MemberCrops = Rig.AimAtRow(cars, entry.Texture));
    }

    static bool IsRead(Entry entry) => Task.WaitAny([StartReading(entry)], PatienceMilliseconds) == 0;

    /// <summary>On another thread, and for the next picture while this one is drawn.</summary>
    static Task StartReading(Entry entry)
    {
        CarPreviewRequest[] requests = entry.Group ?? [entry.Request];
        return entry.Reading ??= requests.All(request => Rig.Holds(request))
            ? Task.CompletedTask
            : Task.Run(() => Array.ForEach(requests, request => Rig.Read(request)));
    }

    /// <summary>Gives a car that has yet to be made a frame of its own for that.</summary>
    static IEnumerator Settle(Entry entry, CarPreviewRequest request)
    {
        bool isNew = false;
        Attempt(entry, () => isNew = Rig.Cars.BeginSettling(request));
        if (isNew) yield return null;
        Rig.Cars.EndSettling();
    }

    /// <param name="began">When this frame's first step began.</param>
    static IEnumerator Expose(Entry entry, bool isReady, long began, Action aim)
    {
        while (isReady && !TryReserveRenderThisFrame())
        {
            yield return null;
            began = Stopwatch.GetTimestamp();
        }
        isReady = isReady && AcquireSurface(entry) && Attempt(entry, aim);
        if (Stopwatch.GetElapsedTime(began).TotalMilliseconds >= 2 * PartMilliseconds) yield return null;
        bool isDrawn = false;
        while (isReady && !isDrawn)
        {
            _lastRenderFrame = Time.FrameCount;
            isReady = Attempt(entry, () => isDrawn = Rig.Expose());
            if (isReady && !isDrawn) yield return null;
        }
        Finish(entry, isDrawn);
    }

    static bool TryReserveRenderThisFrame()
    {
        if (_lastRenderFrame == Time.FrameCount) return false;
        _lastRenderFrame = Time.FrameCount;
        return true;
    }

    static bool Attempt(Entry entry, Action step)
    {
        try
        {
            step();
            return true;
        }
        catch (Exception exception)
        {
            string what = entry.Group == null ? "Preview" : "Group preview";
            Log.Error($"[RuntimeCarPreviewService] {what} render failed for '{entry.Key}': {exception}");
            return false;
        }
    }

    /// <summary>A picture that failed is forgotten, so that the next request for it tries again.</summary>
    static void Finish(Entry entry, bool drawn)
    {
        Rig.EndShot();
        Rig.Cars.ReleaseStagedCars(keep: drawn);
        (_bakeInFlight, entry.Ready, entry.LastReleaseFrame) = (false, drawn, Time.FrameCount);
        if (!drawn) Evict(entry);
        Action<Texture?>? waiting = entry.Callbacks;
        entry.Callbacks = null;
        waiting.Raise(entry.Texture);
        EvictOverBudget();
    }
}
