/*
 * Turns the key of a garage view into one of the camera points authored for an area, and hands out
 * the area's anchors. Resolve matches the key exactly and, for a few views, tries a related shot
 * when the closer one is empty. It answers null both for an unknown key and for a shot left empty,
 * which lets GarageCameraController go on to its own points.
 */
namespace Vantor.Places;

/// <summary>The shots of one area, by the keys of the garage's views.</summary>
public sealed class CameraPositionSet : Component
{
    [Authored(Optional = true)] public CarAnchorRig carAnchorRig;
    [Authored(Optional = true)] public Node wheelAnchor, rearAnchor, engineAnchor, centreAnchor;
    /// <summary>
    /// Each may be empty. "Spoiler" tries spoilerPoint, then exhaustPoint; with both empty Resolve
    /// gives null and does not turn to defaultPoint.
    /// </summary>
    [Authored(Optional = true)] public CameraPoint defaultPoint, wheelFocusPoint, rimsPoint, enginePoint, spoilerPoint;
    [Authored(Optional = true)] public CameraPoint stanceAllPoint, stanceFrontPoint, stanceRearPoint, exhaustPoint, mufflerPoint;
    [Authored(Optional = true)] public CameraPoint paintPoint, cabinPoint, sidePoint, frontPoint, rearPoint;
    [Authored(Optional = true)] public CameraPoint frontHangersPoint, rearHangersPoint, upgradesPoint, storagePoint;

    public CarAnchorRig CarAnchors => carAnchorRig;
    public Node WheelAnchor => wheelAnchor;
    public Node RearAnchor => rearAnchor;
    public Node EngineAnchor => engineAnchor;
    public Node CentreAnchor => centreAnchor;
    /// <summary>
    /// Resolve does not return this one, so callers ask for it separately.
    /// </summary>
    public CameraPoint Default => defaultPoint;

    /// <summary>For a view without a shot of its own callers take <see cref="Default"/>.</summary>
    public CameraPoint? Resolve(string? viewKey) => viewKey switch
    {
        "FrontMenu" => frontPoint,
        "RearMenu" => rearPoint,
        "SideMenu" => sidePoint,
        "CabinMenu" => cabinPoint,
        "PaintMenu" or "Paint" or "Underglow" => paintPoint,
        "WheelsMenu" => wheelFocusPoint ?? rimsPoint,
        "Wheels" or "RimFinish" => rimsPoint,
        "Performance" or "PerfEngine" or "PerfHandling" => enginePoint,
        "Exhaust" => exhaustPoint,
        "Muffler" => mufflerPoint,
        "Spoiler" => spoilerPoint ?? exhaustPoint,
        "SuspensionAll" => stanceAllPoint,
        "SuspensionFront" => stanceFrontPoint,
        "SuspensionRear" => stanceRearPoint,
        "FrontHangers" => frontHangersPoint ?? frontPoint,
        "RearHangers" => rearHangersPoint ?? rearPoint,
        "Upgrades" => upgradesPoint,
        "Storage" => storagePoint,
        _ => null,
    };
}
