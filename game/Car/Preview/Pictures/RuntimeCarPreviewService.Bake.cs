using System.Diagnostics;
using Vantor.Vehicle;

namespace Vantor.Car.Preview;

// Takes one picture, with its work spread over frames.
public static partial class RuntimeCarPreviewService
{
    /// <summary>After a set or a car that takes longer to make ready, the rest waits for the next frame.</summary>
    const double QuickMilliseconds = 4;

    static int lastRenderFrame = -1;

    static IEnumerator Bake(Entry entry)
    {
        if (Rig.Cars.NeedsSettling(entry.Request))
        {
            bool spawned = Attempt(entry, () => Rig.Cars.BorrowCar(entry.Request));
            yield return null;
            Rig.Cars.ReleaseStagedCars(keep: spawned);
            if (!spawned)
            {
                Finish(entry, drawn: false);
                yield break;
            }
        }

        CarController_V2 car = null;
        long began = Stopwatch.GetTimestamp();
        bool TookLong() => Stopwatch.GetElapsedTime(began).TotalMilliseconds > QuickMilliseconds;
        bool dressed = Attempt(entry, () => Rig.ReadySet(entry.Request));
        if (TookLong()) yield return null;
        began = Stopwatch.GetTimestamp();
        dressed = dressed && Attempt(entry, () => car = Rig.Stage(entry.Request));
        if (dressed && TookLong())
        {
            car.Node.Active = false;
            yield return null;
        }
        while (!TryReserveRenderThisFrame()) yield return null;
        Finish(entry, dressed && AcquireSurface(entry) && Attempt(entry, () => entry.CropUV = Rig.Photograph(car, entry.Request, entry.Texture)));
    }

    /// <summary>One car a frame, then the picture. It stops as soon as nobody waits for it.</summary>
    static IEnumerator BakeGroupOverFrames(Entry entry)
    {
        var cars = new List<CarController_V2>();
        void StageNext() => cars.Add(Rig.StageInRow(entry.Group[cars.Count], cars.Count, entry.Group.Length));
        while (cars.Count < entry.Group.Length && entry.RefCount > 0 && Attempt(entry, StageNext)) yield return null;

        bool staged = cars.Count == entry.Group.Length && entry.RefCount > 0;
        while (staged && !TryReserveRenderThisFrame()) yield return null;
        Finish(entry, staged && AcquireSurface(entry) && Attempt(entry, () => entry.MemberCrops = Rig.PhotographRow(cars, entry.Texture)));
    }

    static bool TryReserveRenderThisFrame()
    {
        if (lastRenderFrame == Time.FrameCount) return false;
        lastRenderFrame = Time.FrameCount;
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
        Rig.Cars.ReleaseStagedCars(keep: drawn);
        (bakeInFlight, entry.Ready, entry.LastReleaseFrame) = (false, drawn, Time.FrameCount);
        if (!drawn) Evict(entry);
        Action<Texture> waiting = entry.Callbacks;
        entry.Callbacks = null;
        waiting.Raise(entry.Texture);
        EvictOverBudget();
    }
}
