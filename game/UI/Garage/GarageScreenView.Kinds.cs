/*
 * Sorts the garage views into overlapping groups that the rest of the screen asks about when it
 * picks a list, a panel, a camera or a title. The groups are pure tests on the view and build on
 * one another: rim grids and part grids make up most of the grid pickers, and the row views take
 * in both. Changing a small group therefore also changes those made from it.
 */
namespace Vantor.UI.Garage;

// What kind of page each view is.
public sealed partial class GarageScreenView
{
    /// <summary>
    /// RimFinish is named here because it belongs to neither group before it. BackUsesWipe asks
    /// this of the view under the current one, to tell whether going back leaves the booth.
    /// </summary>
    public static bool IsBoothView(GarageView view) =>
        IsFreeOrbitView(view) || PanelOwnsPointer(view) || view == GarageView.RimFinish;

    public static bool IsRimGridView(GarageView view) => view is GarageView.WheelsMenu or GarageView.Wheels;

    /// <summary>
    /// Bolt-on parts, cabin parts and hangers share partGrid, which ShowPickers shows for these
    /// views.
    /// </summary>
    public static bool IsPartGridView(GarageView view) => IsBoltOnView(view) || IsCabinPartGridView(view) || IsHangerView(view);

    public static bool IsCabinPartGridView(GarageView view) =>
        view is GarageView.SteeringWheel or GarageView.GaugeLayouts or GarageView.GaugeThemes;

    /// <summary>
    /// Stickers counts as a grid picker but not as a row view, so ShowPickers shows none of its
    /// four lists there.
    /// </summary>
    public static bool UsesGridPicker(GarageView view) => IsRimGridView(view) || IsPartGridView(view) || view == GarageView.Stickers;

    /// <summary>
    /// Views other than RearHangers give Front, even HangerColors and HangerPlacement. Those two
    /// follow hangerColorMount for their camera instead.
    /// </summary>
    public static HangerMountPosition HangerMountFor(GarageView view) =>
        view == GarageView.RearHangers ? HangerMountPosition.Rear : HangerMountPosition.Front;

    static bool IsHangerView(GarageView view) => view is GarageView.FrontHangers or GarageView.RearHangers;

    /// <summary>
    /// RefreshView drops the bolt-on preview outside this group, so a part being tried on survives
    /// a move between ExhaustMenu and Exhaust.
    /// </summary>
    static bool IsBoltOnView(GarageView view) => view is GarageView.ExhaustMenu or GarageView.Exhaust or GarageView.Spoiler;

    /// <summary>
    /// GaugeCategories has a menu panel, while the other two are also part grids.
    /// </summary>
    public static bool IsGaugeView(GarageView view) => view is GarageView.GaugeCategories or GarageView.GaugeLayouts or GarageView.GaugeThemes;

    public static bool IsFreeOrbitView(GarageView view) => view is GarageView.PaintMenu or GarageView.CustomMenu or GarageView.Paint;

    /// <summary>
    /// AimCameras hands this answer to SyncOrbitHandover along with the view.
    /// </summary>
    static bool PanelOwnsPointer(GarageView view) => view is GarageView.Stickers or GarageView.Body or GarageView.Fabrication;

    /// <summary>
    /// Defined by what it leaves out, so a new view sways unless it joins one of the other groups.
    /// RimFinish passes although it is a booth view.
    /// </summary>
    static bool SwaysInBay(GarageView view) =>
        !IsFreeOrbitView(view) && !WorksOnCar(view) && !IsGaugeView(view);

    static bool WorksOnCar(GarageView view) => PanelOwnsPointer(view) || view is GarageView.HangerPlacement or GarageView.Plate;

    /// <summary>
    /// RefreshView calls RefreshRows for these views, so each needs its items from BuildRowItems.
    /// Grid views belong here too: UsesGridPicker then decides between a grid and garageRow.
    /// </summary>
    static bool IsRowView(GarageView view) => IsRimGridView(view) || IsPartGridView(view)
        || view is GarageView.CarList or GarageView.Upgrades or GarageView.Cosmetics or GarageView.Performance
            or GarageView.BotDriverPick or GarageView.BotCarPick or GarageView.StarterCarPick or GarageView.SplashCarPick;

    static bool ShowsPerformanceTile(GarageView view) =>
        view is GarageView.CarList or GarageView.SideMenu or GarageView.Performance or GarageView.InductionPaths;

    /// <summary>
    /// Views without an arm, among them CarList, SideMenu and Upgrades, take the last title, and
    /// ShowHeading treats that one as home. The hanger arm is a range over the enum's order, as in
    /// IsHeldView.
    /// </summary>
    static string TitleOf(GarageView view) => view switch
    {
        GarageView.FrontMenu => Text("ui.garage.front", "FRONT"),
        GarageView.RearMenu => Text("ui.garage.rear", "REAR"),
        GarageView.WheelsMenu or GarageView.Wheels => Text(LocKey.UiGarageCategoryWheels, "WHEELS"),
        GarageView.ExhaustMenu or GarageView.Exhaust => Text(LocKey.UiGarageCategoryExhaust, "EXHAUST"),
        GarageView.PaintMenu or GarageView.Paint => Text(LocKey.UiGarageCategoryPaint, "PAINT"),
        GarageView.CabinMenu => Text(LocKey.UiGarageCabin, "CABIN"),
        GarageView.CustomMenu => Text(LocKey.UiGarageCustom, "CUSTOM"),
        GarageView.Performance => Text(LocKey.UiGarageCategoryPerformance, "PERFORMANCE"),
        GarageView.InductionPaths => Text("ui.garage.title.engine_path", "ENGINE PATH"),
        GarageView.Suspension => Text("ui.garage.stance", "STANCE"),
        GarageView.Tires => Text(LocKey.UiGarageCategoryTires, "TIRES"),
        GarageView.Spoiler => Text(LocKey.UiGarageCategorySpoiler, "SPOILER"),
        GarageView.Muffler => Text(LocKey.UiGarageCategoryMuffler, "MUFFLER"),
        GarageView.ExhaustFinish => Text(LocKey.UiGarageRimFinishRow, "FINISH"),
        >= GarageView.FrontHangers and <= GarageView.HangerPlacement => Text("ui.garage.hanger", "HANGER"),
        GarageView.RimFinish => Text(LocKey.UiGarageCategoryRimFinish, "RIM FINISH"),
        GarageView.Underglow => Text(LocKey.UiGarageCategoryUnderglow, "UNDERGLOW"),
        GarageView.FrontLights or GarageView.RearLights => Text(LocKey.UiGarageCategoryLights, "LIGHTS"),
        GarageView.Stickers => Text(LocKey.UiGarageCategoryStickers, "STICKERS"),
        GarageView.Body => Text(LocKey.UiGarageBody, "BODY"),
        GarageView.Fabrication => Text(LocKey.UiGarageFabrication, "FABRICATION"),
        GarageView.SteeringWheel => Text(LocKey.UiGarageCategorySteeringWheel, "STEERING WHEEL"),
        _ when IsGaugeView(view) => Text(LocKey.UiGarageCategoryGaugeCluster, "GAUGE CLUSTER"),
        GarageView.Plate => Text(LocKey.UiGaragePlate, "PLATE"),
        _ => Text("ui.garage.title", "GARAGE"),
    };
}
