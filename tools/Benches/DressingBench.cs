/*
 * Times single changes to the look of a car, each on cars made afresh. The local Report takes a
 * piece of work, runs it on thirty new cars one after another and prints the median. Its flag says
 * whether a car first gets its saved look untimed, which separates the cost of one change from
 * that of dressing a bare car.
 */
using Vantor.Car.Look;
using Vantor.Vehicle;
using static Vantor.Car.Look.CarVisualCustomizationApplicator;

namespace Vantor.Tools;

/// <summary>How long a fresh car takes to dress, and the dearest single changes in the garage.</summary>
public sealed class DressingBench : IBench
{
    const int Rounds = 30;

    public string Name => "dressing";

    public void Run(Arguments arguments)
    {
        var definition = Assets.Load<CarDefinition>("Cars/GT4R");
        var stock = SelectionState.GetVisualCustomization(definition);
        // The source of the stance, the hangers and the light animation used below, so that each
        // single change applies a part of the same full look.
        var full = LookSubject.Dressed(stock) with { Wear = VehicleWearSettings.CompletelyDirty };
        void Report(string name, bool dressedBefore, Action<CarController_V2> work)
        {
            // A new car each round, because a change applied twice to one car might find its work
            // already done. Making, defining and destroying the car stay outside the clock.
            double Once()
            {
                var car = definition.Model.Instantiate<CarController_V2>();
                car.ApplyDefinition(definition);
                if (dressedBefore) PlayerCarLook.ApplySaved(car, definition);
                double time = Bench.Milliseconds(() => work(car));
                car.Node.DestroyNow();
                return time;
            }
            // There is no warm-up, so the first rounds may include compilation. Taking index 15 of
            // the thirty sorted times keeps such outliers from setting the figure.
            Bench.Report("dressing: " + name, Enumerable.Range(0, Rounds).Select(_ => Once()).Order().ElementAt(Rounds / 2), "ms");
        }

        // The saved look is part of the timed work here, as the car starts undressed.
        Report("a car with everything", dressedBefore: false, car =>
        {
            PlayerCarLook.ApplySaved(car, definition);
            ApplyAll(car, full);
        });
        Report("a stock car", dressedBefore: false, car => PlayerCarLook.ApplySaved(car, definition));
        // Needs at least four wheels in the registry.
        Report("other rims", dressedBefore: true,
            car => WheelVisualApplicator.ApplyToCar(car, ContentRegistry.Wheels[3], refreshTires: true));
        // Only the scale of the front wheels departs from the full look's stance.
        Report("another stance", dressedBefore: true, car => ApplyStance(car, full.Stance with { FrontWheelScale = 1.1f }));
        Report("the first hangers", dressedBefore: true, car => ApplyHangers(car, full.Hangers));
        Report("a light animation", dressedBefore: true, car => ApplyLightWeave(car, full.LightWeave));
    }
}
