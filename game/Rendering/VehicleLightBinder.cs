/*
 * Picks a lamp for each tracked car and writes it, with a mask of the car's own headlight beams,
 * to the property blocks of its vehicle renderers. Tick runs before each frame: it publishes the
 * headlights, searches the scenes for cars once a second, drops dead ones and binds the rest.
 * Register does the same for one car at once. The static list of cars is shared by these paths and
 * emptied when the game loop resets.
 */
using Vantor.Vehicle;

namespace Vantor.Rendering;

/// <summary>Tells each car's shaders its one strongest lamp, and which of the headlight beams are its own.</summary>
public static class VehicleLightBinder
{
    const float RediscoverInterval = 1f;
    const float ReferenceHeight = 0.6f;

    internal static readonly ShaderId LocalColorId = "_VantorVehLocalColor";
    static readonly ShaderId LocalPosId = "_VantorVehLocalPos", OwnBeamsId = "_VantorVehOwnBeams";

    /// <param name="Place">The lamp's position, and one over its squared range.</param>
    readonly record struct Binding(Vector4 Place, Vector3 Colour, Vector4 OwnBeams)
    {
        /// <summary>
        /// Compared with what was last written, not with the last frame, so slow drift adds up
        /// until it passes a limit and is written. Lamps may differ by 5 cm; the beam mask must
        /// match exactly.
        /// </summary>
        public bool IsCloseTo(Binding other) => OwnBeams == other.OwnBeams
            && Vector3.DistanceSquared(Place.AsVector3(), other.Place.AsVector3()) <= 0.05f * 0.05f
            && Math.Abs(Place.W - other.Place.W) <= 1e-7f
            && Vector3.Sum(Vector3.Abs(Colour - other.Colour)) <= 0.01f;
    }

    sealed class Tracked(CarController_V2 car)
    {
        public readonly CarController_V2 Car = car;
        public Renderer[] Renderers = [];
        /// <summary>
        /// No real count is -1, so the first refresh always fills in the renderers and the owner.
        /// </summary>
        public int RendererCount = -1, OwnerId = int.MinValue;
        /// <summary>
        /// Null until the first write and after the renderers change, which forces the next Bind to
        /// write.
        /// </summary>
        public Binding? Written;
    }

    static readonly List<Tracked> cars = [];
    static readonly List<CarController_V2> foundCars = [];
    static readonly List<Renderer> foundRenderers = new(64);
    static float nextRediscovery;

    static VehicleLightBinder()
    {
        GameLoop.Resetting += static () =>
        {
            cars.Clear();
            // Makes the next Tick search at once instead of waiting for a deadline from before the
            // reset.
            nextRediscovery = 0f;
        };
        Graphics.BeforeFrame += Tick;
    }

    public static int TrackedCars => cars.Count;

    /// <summary>Lights a car at once, without waiting for it to be found.</summary>
    public static void Register(CarController_V2 car)
    {
        if (!car.IsAlive()) return;
        var tracked = Track(car);
        // Forces the renderer list to be rebuilt even if the count is unchanged, for instance
        // after materials were swapped.
        tracked.RendererCount = -1;
        RefreshRenderers(tracked);
        Bind(tracked);
    }

    /// <summary>Runs by itself before a frame is drawn: the beams change places as cars pass each other, and all lamps do at a cut.</summary>
    public static void Tick()
    {
        // Goes first, because Bind reads the manager's beams further down.
        VantorHeadlightManager.PublishFrame();
        if (Time.UnscaledNow >= nextRediscovery) Rediscover();
        // Done every frame and not just at a search, because Bind reads the position of the car's
        // node.
        cars.RemoveAll(static tracked => !tracked.Car.IsAlive());
        foreach (var tracked in cars) Bind(tracked);
    }

    static void Rediscover()
    {
        nextRediscovery = Time.UnscaledNow + RediscoverInterval;
        foreach (var root in Scenes.Roots) root.CollectInChildren(foundCars, Search.ActiveOnly);
        foreach (var car in foundCars) RefreshRenderers(Track(car));
        // The search covers active cars only, so a car that was switched off is dropped here and
        // starts afresh, with nothing written, when it is found again.
        cars.RemoveAll(static tracked => !foundCars.Contains(tracked.Car));
        foundCars.Clear();
    }

    static Tracked Track(CarController_V2 car)
    {
        foreach (var tracked in cars)
            if (tracked.Car == car) return tracked;
        cars.Add(new Tracked(car));
        return cars[^1];
    }

    static void RefreshRenderers(Tracked tracked)
    {
        tracked.Car.Node.CollectInChildren(foundRenderers);
        // The count of all renderers, taken before the filter, stands for the whole set: while it
        // stays the same, the cached list and owner are kept.
        if (foundRenderers.Count != tracked.RendererCount)
        {
            tracked.RendererCount = foundRenderers.Count;
            tracked.OwnerId = tracked.Car.Node.FindInChildren<VantorHeadlightEmitter>()?.OwnerId ?? int.MinValue;
            tracked.Renderers = [.. foundRenderers.Where(renderer => VehicleLiteMaterials.IsVehicle(renderer.Material))];
            tracked.Written = null;
        }
        foundRenderers.Clear();
    }

    static void Bind(Tracked tracked)
    {
        var binding = StrongestLamp(tracked) with { OwnBeams = OwnBeams(tracked.OwnerId) };
        if (tracked.Written is { } written && binding.IsCloseTo(written)) return;
        tracked.Written = binding;
        foreach (var renderer in tracked.Renderers)
        {
            // A renderer can die between two searches while it is still in the cached list.
            if (!renderer.IsAlive()) continue;
            renderer.Block.Set(LocalPosId, binding.Place);
            renderer.Block.Set(LocalColorId, new Color(binding.Colour));
            renderer.Block.Set(OwnBeamsId, binding.OwnBeams);
        }
    }

    static Binding StrongestLamp(Tracked tracked)
    {
        // The result when no lamp reaches the car: black, with a W of 1 in place of the inverse
        // squared range.
        var strongest = new Binding(Vector4.UnitW, Vector3.Zero, Vector4.Zero);
        if (FakeLightManager.Active is not { } lights || tracked.Renderers.Length == 0) return strongest;
        var reference = tracked.Car.Node.Position + Vector3.Up * ReferenceHeight;
        // The first vehicle renderer's light layers stand for the whole car.
        uint layers = tracked.Renderers[0].IsAlive() ? tracked.Renderers[0].LightLayers : 1;
        float greatest = 0f;
        for (int slot = 0; slot < lights.SelectedLightCount; slot++)
        {
            lights.TryGetSelectedLight(slot, out var position, out float invRangeSq, out var radiance, out uint mask);
            // Falls smoothly to zero at the lamp's range. With a range of 10 m (0.01) and a
            // distance of 5 m it is 0.75 squared, about 0.56, times the radiance's alpha. A lamp
            // out of range weighs 0 and is passed over below; of two equal ones the earlier slot
            // stays.
            float weight = Maths.Square(Maths.Clamp01(1f - invRangeSq * Vector3.DistanceSquared(position, reference))) * radiance.A;
            if ((mask & layers) == 0 || weight <= greatest) continue;
            greatest = weight;
            strongest = strongest with { Place = new Vector4(position, invRangeSq), Colour = radiance.Rgb * lights.PublishedStrength };
        }
        return strongest;
    }

    static Vector4 OwnBeams(int ownerId)
    {
        var own = Vector4.Zero;
        // The mask has one component per beam, hence the limit of four. A car that owns only beam
        // 1 gets (0, 1, 0, 0).
        for (int beam = 0; beam < Math.Min(VantorHeadlightManager.BeamCount, 4); beam++)
            if (VantorHeadlightManager.BeamAt(beam).owner == ownerId) own[beam] = 1f;
        return own;
    }
}
