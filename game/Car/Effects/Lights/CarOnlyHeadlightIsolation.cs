/*
 * Gives each car that has a central headlight a light layer from 1 to 7 and adds it to the car's
 * renderers. The static ActiveCars list is the record of which layers are taken. Whenever a car
 * joins or leaves it, RefreshHeadlightMasks points every listed headlight at the layers of the
 * other cars.
 */
namespace Vantor.Car.Effects;

/// <summary>
/// Marks the car that owns the headlights below it. If it has a central headlight, that light reaches the other cars and nothing else:
/// each car holds a light layer of its own.
/// </summary>
public sealed class CarOnlyHeadlightIsolation : Component
{
    const int FirstCarRenderingLayer = 1, LastCarRenderingLayer = 7;

    static readonly List<CarOnlyHeadlightIsolation> ActiveCars = [];

    [Authored(Optional = true)] public Light centralHeadlight;

    readonly Dictionary<Renderer, uint> originalRendererMasks = [];
    uint ownRenderingLayer;

    static uint TakenLayers => ActiveCars.Aggregate(0u, (layers, car) => layers | car.ownRenderingLayer);

    protected override void OnEnable()
    {
        if (!centralHeadlight.IsAlive()) return;
        // Finds the lowest free bit from 1 up: with layers 1 and 2 taken, the mask's lowest set
        // bit is 3.
        int free = BitOperations.TrailingZeroCount(~TakenLayers & uint.MaxValue << FirstCarRenderingLayer);
        if (free > LastCarRenderingLayer)
        {
            centralHeadlight.Enabled = false;
            Log.Error("No free car rendering layer is available for the central headlight.");
            return;
        }

        ownRenderingLayer = 1u << free;
        centralHeadlight.layerMask = Layers.AllMask;
        foreach (var renderer in Node.FindAllInChildren<Renderer>())
        {
            // Kept so that OnDisable can restore the exact mask, even if the renderer had this bit
            // before.
            originalRendererMasks[renderer] = renderer.LightLayers;
            renderer.LightLayers |= ownRenderingLayer;
        }
        ActiveCars.Add(this);
        RefreshHeadlightMasks();
    }

    protected override void OnDisable()
    {
        foreach (var (renderer, mask) in originalRendererMasks) renderer.LightLayers = mask;
        originalRendererMasks.Clear();
        ActiveCars.Remove(this);
        ownRenderingLayer = 0;
        RefreshHeadlightMasks();
    }

    static void RefreshHeadlightMasks()
    {
        uint taken = TakenLayers;
        // With layers 1 and 2 taken, the car on layer 1 lights layer 2 only. A car alone gets an
        // empty mask.
        foreach (var car in ActiveCars) car.centralHeadlight?.lightLayers = taken & ~car.ownRenderingLayer;
    }
}
