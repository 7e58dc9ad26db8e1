using Vantor.Car.Look;
using Vantor.Vehicle;
using static Vantor.Car.Look.CarVisualCustomizationApplicator;

namespace Vantor.Car.Preview;

/// <summary>Keeps the last few cars that were photographed, since dressing one again is much cheaper than making it.</summary>
sealed class StagedCarPool(Node pivot)
{
    sealed class StagedCar(Template model, CarController_V2 car, bool reusable)
    {
        public readonly Template Model = model;
        public readonly CarController_V2 Car = car;
        public readonly bool Reusable = reusable;

        public readonly (Node Node, Vector3 Position, Quaternion Rotation, Vector3 Scale)[] Poses =
            [.. car.Node.Tree().Select(node => (node, node.LocalPosition, node.LocalRotation, node.LocalScale))];

        public bool InUse;
        public float LastUsed;
    }

    readonly List<StagedCar> cars = [];
    readonly Dictionary<Renderer, Material?[]> originalMaterials = [];
    StagedCar? settling;

    public int Count => cars.Count;

    /// <summary>When a car was last given back, in unscaled seconds.</summary>
    public float LastUse { get; private set; }

    /// <summary>Whether a car of this model waits here.</summary>
    public bool Holds(in CarPreviewRequest request) => FindIdle(request) != null;

    /// <summary>
    /// Makes the request's car if it has yet to be made. Its first frame, in which it builds much, then passes before it is dressed; end
    /// that with <see cref="EndSettling"/>.
    /// </summary>
    public bool BeginSettling(in CarPreviewRequest request)
    {
        if (!IsReusable(request) || FindIdle(request) != null) return false;
        settling = Spawn(request);
        // A headlight that is lit changes the shaders of all that is in sight.
        PreviewCarStaging.SetParkedLightsOff(settling.Car);
        return settling.InUse = true;
    }

    public void EndSettling()
    {
        if (settling == null) return;
        (settling.InUse, settling.LastUsed) = (false, Time.UnscaledNow);
        if (settling.Car.IsAlive()) Park(settling.Car.Node);
        settling = null;
    }

    public CarController_V2 BorrowCar(in CarPreviewRequest request)
    {
        StagedCar staged = (IsReusable(request) ? FindIdle(request) : null) ?? Spawn(request);
        staged.InUse = true;
        foreach (var (node, position, rotation, scale) in staged.Poses.Where(pose => pose.Node.IsAlive()))
            (node.LocalPosition, node.LocalRotation, node.LocalScale) = (position, rotation, scale);
        staged.Car.Node.Active = true;
        PreviewCarStaging.BuildTextMeshes(staged.Car);
        return staged.Car;
    }

    /// <summary>Notes a car's paint and rims before they are coloured, so that the copies made for one picture go with it.</summary>
    public void TrackRimMaterials(Node car)
    {
        foreach (var renderer in car.FindAllInChildren<Renderer>().Where(renderer => renderer.Materials.Any(IsColoured)))
            originalMaterials.TryAdd(renderer, [.. renderer.Materials]);
    }

    /// <summary>Takes back every car that is lent. One whose picture failed is not to be kept.</summary>
    public void ReleaseStagedCars(bool keep)
    {
        LastUse = Time.UnscaledNow;
        settling = null;
        RestoreMaterials();
        foreach (var staged in cars.FindAll(staged => staged.InUse))
        {
            (staged.InUse, staged.LastUsed) = (false, LastUse);
            if (keep && staged.Reusable && staged.Car.IsAlive()) Park(staged.Car.Node);
            else Remove(staged);
        }
        TrimStagedCars(RuntimeCarPreviewService.StagedCarCapacity);
    }

    public void TrimStagedCars(int capacity)
    {
        while (cars.Count > capacity && cars.Where(staged => !staged.InUse).MinBy(staged => staged.LastUsed) is { } oldest) Remove(oldest);
    }

    // A car that is given no rims keeps those of the last picture.
    static bool IsReusable(in CarPreviewRequest request) => request.Wheel is { HasTemplate: true };

    static bool IsColoured(Material? material) => IsBodyColorMaterial(material) || IsRimMaterial(material);

    static void Park(Node car)
    {
        car.Active = false;
        car.Get<RimInstanceOwner>()?.DestroyNow();
    }

    StagedCar? FindIdle(in CarPreviewRequest request)
    {
        Template? model = request.Car.Model;
        return cars.Find(staged => staged is { Reusable: true, InUse: false } && staged.Car.IsAlive() && staged.Model == model);
    }

    StagedCar Spawn(in CarPreviewRequest request)
    {
        TrimStagedCars(RuntimeCarPreviewService.StagedCarCapacity - 1);
        cars.Add(new StagedCar(request.Car.Model!, PreviewCarStaging.Spawn(request.Car, pivot), IsReusable(request)));
        return cars[^1];
    }

    void RestoreMaterials()
    {
        foreach (var (renderer, originals) in originalMaterials.Where(pair => pair.Key.IsAlive()))
        {
            foreach (var copy in renderer.Materials.Where(IsColoured).Except(originals)) copy.OrNull()?.Destroy();
            renderer.Materials = originals;
        }
        originalMaterials.Clear();
    }

    void Remove(StagedCar staged)
    {
        staged.Car.OrNull()?.Node.Retire();
        cars.Remove(staged);
    }
}
