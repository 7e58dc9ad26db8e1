/*
 * Supplies the texts that GarageCustomizationStore takes as slot types, so that writer and reader
 * of a choice agree on its key. A lookup compares them exactly, case included, and a misspelt one
 * finds no slot instead of failing. FollowBody is the exception, being a value that a slot holds.
 */
namespace Vantor.Data;

/// <summary>The names of the slots in which a look is saved. They stand in players' files and never change.</summary>
internal static class GarageSlots
{
    public const string Wheels = "wheels";
    public const string SteeringWheel = "steering_wheel";
    public const string Exhaust = "exhaust";    // older saves hold the muffler's name here
    public const string Muffler = "muffler";
    public const string ExhaustFinish = "exhaust_finish";
    public const string Spoiler = "spoiler";

    public const string Paint = "paint", PaintColor = "paint_color", PaintShiftColor = "paint_shift_color";
    public const string RimFinish = "rim_finish", RimColor = "rim_color";
    public const string RimLipFinish = "rim_lip_finish", RimLipColor = "rim_lip_color";

    public const string FrontCamber = "front_camber", RearCamber = "rear_camber";
    public const string FrontOffset = "front_offset", RearOffset = "rear_offset";
    /// <summary>
    /// From here on the plain name pairs with a rear_ one, as body_drop does with rear_body_drop,
    /// whereas camber and offset spell out front_.
    /// </summary>
    public const string BodyDrop = "body_drop", RearBodyDrop = "rear_body_drop";
    public const string WheelScale = "wheel_scale", RearWheelScale = "rear_wheel_scale";
    public const string WheelWidth = "wheel_width", RearWheelWidth = "rear_wheel_width";

    public const string TireCompound = "tire_compound", TireStretch = "tire_stretch", TireTreadPitch = "tire_tread_pitch";
    public const string TireWidth = "tire_width", RearTireWidth = "rear_tire_width";
    public const string TireAspect = "tire_aspect", RearTireAspect = "rear_tire_aspect";

    public const string BodyWorkMeasure = "bodywork_measure";
    public const string UnderglowPreset = "underglow_preset", UnderglowColor = "underglow_color";
    /// <summary>
    /// Body has the same text as FollowBody but another role: it names a slot, while FollowBody is
    /// stored inside one.
    /// </summary>
    public const string Decals = "decals", Body = "body", Fabrication = "fabrication", Wear = "vehicle_wear";
    public const string PlateText = "plate_text", PlateKana = "plate_kana", FrontPlatePose = "front_plate_pose";

    /// <summary>Stands in a panel's colour slot when the panel was put back to the body's paint.</summary>
    public const string FollowBody = "body";

    public static readonly string[] PanelColors =
    [
        "paint_el_hood", "paint_el_roof", "paint_el_trunk", "paint_el_sill",
        "paint_el_spoiler", "paint_el_front_bumper", "paint_el_rear_bumper",
    ];

    /// <summary>
    /// Built from PanelColors, so one index means the same panel in both arrays: paint_el_hood
    /// gives paint_el_hood_finish. Static fields are set in the order they are written, so this
    /// line must stay below PanelColors.
    /// </summary>
    public static readonly string[] PanelFinishes = Array.ConvertAll(PanelColors, slot => slot + "_finish");
    public static readonly string[] PaidLedgers = ["front_offset_paid", "rear_offset_paid", "bodywork_paid"];
    /// <summary>
    /// Front comes first and rear second, here and in LightColors.
    /// </summary>
    public static readonly string[] LightAnimations = ["front_lightweave_animation", "rear_lightweave_animation"];
    public static readonly string[] LightColors = ["front_lightweave_color", "rear_lightweave_color"];
}
