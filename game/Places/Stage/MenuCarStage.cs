using Vantor.Car.Effects;
using Vantor.Car.Look;
using Vantor.Car.Preview;
using Vantor.Vehicle;

namespace Vantor.Places;

/// <summary>
/// Stands the right cars in a menu area: the player's, a rival's, a chase's pack or a lobby's pair. Each slot keeps the last few
/// cars that it showed, so that going back to one costs nothing.
/// </summary>
public sealed partial class MenuCarStage : Component
{
    public const int MaxPooledPerSlot = 3;

    [Authored] bool stripGroundShadow, groundedPose, engineIdling;

    /// <summary>A slot without a role shows the first opponent, and not the player.</summary>
    [Authored] bool displayOpponent;

    sealed class PooledCar(string key, CarController_V2 instance)
    {
        public readonly string Key = key;
        public readonly CarController_V2 Instance = instance;

        /// <summary>The key of the look that it wears.</summary>
        public string Dressed;
    }

    OwnedCarData? _splashOwnedCar;

    /// <summary>Brings every slot up to date.</summary>
    public void Rebuild()
    {
        _splashOwnedCar = Node.Get<SplashArea>() == null ? null : CarInventory.ActiveCar;
        foreach (var slot in _slots ??= CapturePlaceholderSlots())
        {
            DisplaySpec spec = ResolveDisplay(slot);
            PooledCar? shown = spec.Car is { HasTemplate: true } && slot.Place.IsAlive() ? Prepare(slot, spec) : null;
            foreach (var pooled in slot.Pool) pooled.Instance.OrNull()?.Node.Active = pooled == shown;
        }
    }

    protected override void OnEnable() => Rebuild();

    void RebuildIfRunning()
    {
        if (IsRunning) Rebuild();
    }

    // A slot's pool is in the order in which its cars were last shown.
    PooledCar Prepare(CarSlot slot, DisplaySpec spec)
    {
        slot.Pool.RemoveAll(pooled => !pooled.Instance.IsAlive());
        PooledCar car = slot.Pool.Find(pooled => pooled.Key == spec.PoolKey) ?? new PooledCar(spec.PoolKey, SpawnInSlot(slot, spec.Car!));
        slot.Pool.Remove(car);
        slot.Pool.Add(car);
        if (slot.Pool.Count > MaxPooledPerSlot)
        {
            slot.Pool[0].Instance.Node.Retire();
            slot.Pool.RemoveAt(0);
        }

        car.Instance.Node.Active = true;
        CarPreviewRequest look = LookOf(spec);
        if (car.Dressed != look.CacheKey) Dress(car.Instance, slot, look);
        car.Dressed = look.CacheKey;
        if (engineIdling) IdleEngineDisplay.Attach(car.Instance);
        return car;
    }

    CarController_V2 SpawnInSlot(CarSlot slot, CarDefinition definition)
    {
        var car = PreviewCarStaging.Spawn(definition, slot.Place.Node);
        var shadow = car.Node.FindInChildren<CarGroundShadowController>();
        if (!groundedPose) shadow!.SetWheelAttachedMode();
        shadow!.Enabled = !stripGroundShadow;
        return car;
    }

    void Dress(CarController_V2 car, CarSlot slot, in CarPreviewRequest look)
    {
        DisplayCarDresser.Dress(car, look);
        car.Node.SetLocalPose(Vector3.Zero, Quaternion.Identity);
        PreviewCarStaging.RestOnGround(car, slot.Place.Node.Position.Y);
        PreviewCarStaging.InitializePhotoLights(car, headlightsOn: true, PreviewCarStaging.DisplayHeadlightIntensityScale);
        foreach (var hook in Node.Components.ToArray().OfType<IMenuCarStageHook>()) hook.OnCarStaged(car);
        PreviewCarStaging.SyncFrozenBodies(car);
    }
}
