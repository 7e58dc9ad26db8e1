namespace Vantor.UI.Garage;

/// <summary>The pages of the garage. The navigator's history keeps them by number, and the camera knows its shots by their names.</summary>
public enum GarageView
{
    CarList, SideMenu, FrontMenu, RearMenu, WheelsMenu, ExhaustMenu, PaintMenu, CabinMenu, CustomMenu, Upgrades, Cosmetics,
    Performance, InductionPaths, Wheels, Suspension, Tires, Exhaust, Spoiler, Muffler, ExhaustFinish, FrontHangers, RearHangers,
    HangerColors, HangerPlacement, Paint, RimFinish, Underglow, FrontLights, RearLights, Stickers, Body, Fabrication, SteeringWheel,
    GaugeCategories, GaugeLayouts, GaugeThemes, BotDriverPick, BotCarPick, StarterCarPick, SplashCarPick, Plate,
}
