/*
 * Links a node to one glow shape, by island id and shape index, and keeps the flare state last set
 * for it. Configure makes the link, SetFlare and the offset methods update the state, and
 * VehicleLightFlareEmitter reads it when it builds a flare.
 */
namespace Vantor.Car.Effects;

/// <summary>Stands at a glow shape of a lamp and holds what its flare looks like just now.</summary>
public sealed class CarLightGlowView : Component
{
    [Authored] string islandId;
    [Authored] int shapeIndex;
    [Authored(Optional = true)] Light beam;
    [Authored] float worldRadius = 0.04f;
    [Authored] Color flareColor = Color.White;
    [Authored] float flareIntensity, flareSize = 1;
    [Authored] Vector3 flareOffset;
    [Authored] bool hasFlareOffset;

    public string IslandId => islandId;
    public int ShapeIndex => shapeIndex;
    public Light Beam => beam;
    public Color FlareColor => flareColor;
    public float FlareIntensity => flareIntensity;
    public float FlareSize => flareSize;
    /// <summary>
    /// The mean of the absolute scales, so a mirrored node keeps a positive radius.
    /// </summary>
    public float WorldRadius => worldRadius * Vector3.Sum(Vector3.Abs(Node.Scale)) / 3;
    public Vector3 FlarePosition => hasFlareOffset ? Node.PointToWorld(flareOffset) : Node.Position;

    public void Configure(string id, int index, Light targetBeam, float radius)
    {
        islandId = id;
        shapeIndex = index;
        beam = targetBeam;
        worldRadius = Math.Max(radius, 0.001f);
    }

    /// <summary>
    /// Negative intensity becomes 0, and the size stays at 0.05 or more.
    /// </summary>
    public void SetFlare(Color color, float intensity, float size) =>
        (flareColor, flareIntensity, flareSize) = (color, Math.Max(intensity, 0), Math.Max(size, 0.05f));

    /// <summary>
    /// The point is in the node's own space, so the flare follows the node as it moves and turns.
    /// </summary>
    public void SetFlareOffset(Vector3 localPoint) => (flareOffset, hasFlareOffset) = (localPoint, true);

    public void ClearFlareOffset() => hasFlareOffset = false;
}
