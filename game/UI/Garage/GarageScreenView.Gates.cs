/*
 * Answers, at the moment of each call, whether a garage view may be entered. Allows asks feature
 * access for one feature, some properties add a story stage as another way in, and CanOpenView
 * maps a view to one of these after IsHeldView has had its say. Push asks CanOpenView before it
 * moves, while the quiet moves and ReplaceCurrentView go past it.
 */
using Vantor.App;
using Vantor.Story;
using Vantor.UI.Framework;

namespace Vantor.UI.Garage;

// Which views the player's progress opens. Whoever authors a look may enter all but the held ones.
public sealed partial class GarageScreenView
{
    public bool CanOpenPaint => Allows(FeatureId.GaragePaintBasic);
    public bool CanOpenWheels => Allows(FeatureId.GarageWheels);
    public bool CanOpenAdvanced => Allows(FeatureId.GarageAdvanced);
    public bool CanUseOptionalServices => Allows(FeatureId.Storage);
    public bool CanOpenStickers => CanUseOptionalServices && Allows(FeatureId.GarageStickers);
    /// <summary>
    /// A story stage that awaits car care is enough by itself, and through CanOpenView it also
    /// opens PaintMenu while basic paint is still closed.
    /// </summary>
    public bool CanDetail => StoryMissionFlow.IsAwaiting(MissionStageType.CarCare) || CanUseOptionalServices;

    public bool CanOpenPerformance => StoryMissionFlow.IsAwaiting(MissionStageType.InstallUpgrade)
        || EarlyCareerReceipts.MaintenanceLocationPending || Allows(FeatureId.GaragePerformanceParts);

    /// <summary>
    /// The hanger arm is a range, so it depends on the declared order of GarageView: a member
    /// placed between FrontHangers and HangerPlacement is held with them. Gauge views reach the
    /// last arm and share the cabin's switch.
    /// </summary>
    public static bool IsHeldView(GarageView view) => view switch
    {
        GarageView.FrontMenu => ComingSoonNotice.FrontMenu,
        GarageView.CustomMenu => ComingSoonNotice.CustomMenu,
        >= GarageView.FrontHangers and <= GarageView.HangerPlacement => ComingSoonNotice.Hangers,
        GarageView.Underglow => ComingSoonNotice.Underglow,
        GarageView.FrontLights or GarageView.RearLights => ComingSoonNotice.LightWeave,
        GarageView.Stickers => ComingSoonNotice.Stickers,
        GarageView.Plate => ComingSoonNotice.Plates,
        GarageView.CabinMenu or GarageView.SteeringWheel => ComingSoonNotice.Cabin,
        _ => IsGaugeView(view) && ComingSoonNotice.Cabin,
    };

    /// <summary>What a closed entry says: the level that opens its feature, or that the story does.</summary>
    public static string GateText(FeatureId feature) => FeatureAccess.Resolve(feature).RequiredLevel is > 0 and var level
        ? LocalizationService.Format(LocKey.UiGarageFeatureLevel, "LEVEL {level}", new { level = LocaleFormatting.Integer(level) })
        : Text(LocKey.UiGarageFinishStory, "FINISH STORY");

    /// <summary>
    /// The held test comes first and applies to authors too. A view without an arm of its own, such
    /// as Suspension, needs CanOpenAdvanced, and so would a newly added one.
    /// </summary>
    public bool CanOpenView(GarageView view) => !IsHeldView(view) && view switch
    {
        GarageView.CarList or GarageView.SideMenu => true,
        GarageView.WheelsMenu or GarageView.Wheels or GarageView.Tires or GarageView.RimFinish => CanOpenWheels,
        GarageView.PaintMenu => CanOpenPaint || CanDetail,
        GarageView.CustomMenu => CanOpenAdvanced || CanOpenStickers,
        GarageView.Stickers => Allows(FeatureId.GarageStickers),
        GarageView.Upgrades or GarageView.Performance => CanOpenPerformance,
        GarageView.Paint => CanOpenPaint,
        _ => CanOpenAdvanced,
    };

    bool Allows(FeatureId feature) => AuthoringLook || FeatureAccess.Resolve(feature).CanOpen;
}
