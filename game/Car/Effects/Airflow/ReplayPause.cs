namespace Vantor.Car.Effects;

static class ReplayPause
{
    /// <summary>Whether an effect is off only because its replay stands still. What it has in the air then stays there.</summary>
    public static bool Halts(Component effect, IVehiclePresentationSource? source) =>
        effect.Node.IsActiveInTree && source is ISlideSmokeSource { SlideEffectsActive: false };
}
