using Vantor.Environment;

namespace Vantor.Car.Preview;

/// <summary>
/// Shows the lot and the ground of a used-car look. The scenery never turns, so that its sun fits its shadows: whoever stands
/// a car on it turns the car and the camera by the look's yaw.
/// </summary>
public sealed class UsedCarStage : Component
{
    const string GroundName = "Ground";

    static readonly ShaderId PanoOffsetId = "_PanoOffset";

    readonly Place?[] lots = new Place?[UsedStageLook.BackgroundCount];

    public UsedStageLook Look { get; private set; }

    /// <summary>The lot on show.</summary>
    public Place? Place => Look.IsSet ? lots[Look.Background] : null;

    /// <summary>Off for a stage that is only photographed, and must leave the scene's light alone.</summary>
    public bool LightsScene { get; set; } = true;

    /// <summary>Whether the look's lot has been built.</summary>
    public bool Holds(UsedStageLook look) => lots[look.Background] != null;

    public bool Apply(UsedStageLook look)
    {
        if (!look.IsSet) return false;
        if (UsedCarStageLibrary.GroundMaterial(look) is not { } ground || UsedCarStageLibrary.Backdrop(look) is not { } backdrop)
        {
            Log.Error($"[UsedCarStage] Missing stage art for {look}.");
            return false;
        }

        if (look.Background != Look.Background) Place?.Node.Active = false;
        Look = look;
        lots[look.Background] ??= LightsScene ? backdrop.Instantiate<Place>(Node) : Place.SetUpForPhotos(backdrop, Node);
        Place!.Node.Active = true;
        foreach (var renderer in Place.Node.FindDescendant(GroundName)!.FindAllInChildren<Renderer>())
        {
            renderer.Material = ground;
            renderer.Block.Set(PanoOffsetId, look.YawDegrees / 360f + ground.Properties.GetFloat(PanoOffsetId));
        }
        return true;
    }
}
