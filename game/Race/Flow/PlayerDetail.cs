using Vantor.App;
using Vantor.Car.Look;
using Vantor.Story;

namespace Vantor.Race;

/// <summary>
/// A weak device without a graphics card draws the player's car, while it races, without what the chase camera hardly shows.
/// </summary>
public sealed class PlayerDetail : Component
{
    CarDetail? detail;

    protected override void OnCreate() => detail = Node.Get<CarDetail>();

    protected override void OnFrame()
    {
        if (detail == null) return;
        bool spare = Graphics.IsSoftware && GraphicsProfileController.Current.World.IsSparse
            && GameManager.Instance is { CurrentState: GameState.Racing } && PartsRunDirector.Instance is not { HasResult: true };
        detail.CoarsestLettered = spare ? CarDetailLevel.Middle : CarDetailLevel.Race;
        detail.Level = spare ? CarDetailLevel.Middle : CarDetailLevel.Race;
    }
}
