/*
 * Chooses the camera point for a view key from two sources. ResolvePoint asks the area's position
 * set and, when that answers null, looks the key up among the points authored on this camera.
 * DefaultPoint follows the same order but stays apart: ResolvePoint does not fall back to it, so
 * null means that neither source has a shot for the view.
 */
namespace Vantor.Places;

// Which shot belongs to which view. The area's position set is asked first; the camera's own points serve the views that it lacks.
public sealed partial class GarageCameraController
{
    [Authored(Optional = true)] public CameraPositionSet? cameraPositions;
    [Authored(Optional = true)] public CameraPoint defaultPoint, storagePoint, carListPoint, sideMenuPoint, frontMenuPoint, rearMenuPoint;
    [Authored(Optional = true)] public CameraPoint paintMenuPoint, cabinMenuPoint, upgradesPoint, cosmeticsPoint, performancePoint;
    [Authored(Optional = true)] public CameraPoint wheelsMenuPoint, wheelsPoint, exhaustPoint, mufflerPoint, paintPoint, rimFinishPoint;
    [Authored(Optional = true)] public CameraPoint stickersPoint, steeringWheelPoint, botDriverPickPoint, botCarPickPoint;
    [Authored(Optional = true)] public CameraPoint gaugeCategoriesPoint, gaugeLayoutsPoint, gaugeThemesPoint;

    /// <summary>
    /// An authored set wins over the search. A set that is found is kept; while none is found, each
    /// read searches again.
    /// </summary>
    CameraPositionSet? Positions => cameraPositions ??= Node.FindInParents<GarageArea>()?.Node.FindInChildren<CameraPositionSet>();
    CameraPoint DefaultPoint => Positions?.Default ?? defaultPoint;

    /// <summary>
    /// "Spoiler" can pass through four fields: the set's spoilerPoint and exhaustPoint, then this
    /// camera's exhaustPoint and rearMenuPoint. "FrontLights" is unknown to the set and goes
    /// straight to frontMenuPoint, while "SuspensionAll" is known only there.
    /// </summary>
    CameraPoint? ResolvePoint(string? viewKey) => Positions?.Resolve(viewKey) ?? viewKey switch
    {
        "CarList" => carListPoint,
        "SideMenu" => sideMenuPoint,
        "FrontMenu" or "FrontHangers" or "FrontLights" => frontMenuPoint,
        "RearMenu" or "RearHangers" or "RearLights" => rearMenuPoint,
        "PaintMenu" => paintMenuPoint ?? paintPoint,
        "Paint" or "Underglow" => paintPoint,
        "CabinMenu" => cabinMenuPoint,
        "Upgrades" => upgradesPoint,
        "Cosmetics" => cosmeticsPoint,
        "Performance" or "PerfEngine" or "PerfHandling" => performancePoint,
        "WheelsMenu" => wheelsMenuPoint ?? wheelsPoint,
        "Wheels" => wheelsPoint,
        "Exhaust" => exhaustPoint,
        "Spoiler" => exhaustPoint ?? rearMenuPoint,
        "Muffler" => mufflerPoint,
        "RimFinish" => rimFinishPoint,
        "Stickers" => stickersPoint,
        "SteeringWheel" => steeringWheelPoint,
        "GaugeCategories" => gaugeCategoriesPoint,
        "GaugeLayouts" => gaugeLayoutsPoint,
        "GaugeThemes" => gaugeThemesPoint,
        "BotDriverPick" => botDriverPickPoint,
        "BotCarPick" or "StarterCarPick" => botCarPickPoint,
        "Storage" => storagePoint,
        _ => null,
    };
}
