/*
 * Holds the ids and numbers of a car's build and fixes their order in a ghost file.
 * PassInFileOrder hands the fields by reference to an IFields, which decides what happens to them;
 * FieldReader in GhostCar fills them from a BinaryReader. It reads no names or markers between the
 * fields, so position alone tells which value is which.
 */
namespace Vantor.Replay;

/// <summary>
/// How a car was built when its run began. It opens every ghost file and, as JSON, is the snapshot that travels with records.
/// An absent text means the same as an empty one.
/// </summary>
public record struct GhostMetadata
{
    /// <summary>
    /// A blank CarId makes TryReadMetadata report failure, even when the rest was read.
    /// </summary>
    public string CarId, WheelId;
    public string PaintPresetId, PaintColorId;
    public string RimFinishId, RimColorId;
    public string ExhaustId, SpoilerId;
    /// <summary>
    /// Reading fills Stance and Tires in place on a blank GhostMetadata, so both have to remain
    /// value types with plain fields.
    /// </summary>
    public StanceSettings Stance;
    public string DecalsJson, BodyState, WearJson;
    public string FrontHangerId, FrontHangerRingColorId, FrontHangerStrapColorId;
    public string RearHangerId, RearHangerRingColorId, RearHangerStrapColorId;
    public string UnderglowPresetId, UnderglowColorId;
    public TireSettings Tires;
    public string FrontLightWeaveAnimationId, FrontLightWeaveColorId;
    public string RearLightWeaveAnimationId, RearLightWeaveColorId;
    public string RimLipColorId, RimLipFinishId;
    public string PaintShiftColorId;

    /// <summary>Reads or writes one field.</summary>
    internal interface IFields
    {
        /// <summary>
        /// The type of a field picks the overload and so the bytes that are read. A float and an
        /// int both take four, but a text takes as many as it needs, so changing a type can shift
        /// what follows.
        /// </summary>
        void Pass(ref string text);
        void Pass(ref float number);
        void Pass(ref int number);
    }

    /// <summary>The order in the file, which is not the order above and must never change.</summary>
    internal void PassInFileOrder(IFields file)
    {
        file.Pass(ref CarId);
        file.Pass(ref WheelId);
        file.Pass(ref PaintPresetId);
        file.Pass(ref PaintColorId);
        file.Pass(ref Stance.FrontCamber);
        file.Pass(ref Stance.RearCamber);
        file.Pass(ref Stance.FrontOffset);
        file.Pass(ref Stance.RearOffset);
        file.Pass(ref Stance.FrontBodyDrop);
        file.Pass(ref Stance.FrontWheelScale);
        file.Pass(ref DecalsJson);
        // Two neighbouring texts that changed places would still load without an error, each with
        // the other's value.
        file.Pass(ref RimFinishId);
        file.Pass(ref RimColorId);
        file.Pass(ref ExhaustId);
        file.Pass(ref SpoilerId);
        file.Pass(ref WearJson);
        file.Pass(ref Stance.FrontWheelWidth);
        file.Pass(ref FrontHangerId);
        file.Pass(ref FrontHangerRingColorId);
        file.Pass(ref FrontHangerStrapColorId);
        file.Pass(ref RearHangerId);
        file.Pass(ref RearHangerRingColorId);
        file.Pass(ref RearHangerStrapColorId);
        file.Pass(ref UnderglowPresetId);
        file.Pass(ref UnderglowColorId);
        file.Pass(ref BodyState);
        file.Pass(ref Tires.CompoundId);
        file.Pass(ref Tires.FrontWidthScale);
        file.Pass(ref Tires.FrontAspectRatioPercent);
        file.Pass(ref Tires.Stretch);
        file.Pass(ref Tires.TreadPitch);
        // The rear stance and tyre values come here, apart from the front ones. Grouping them
        // would make existing files read wrongly.
        file.Pass(ref Stance.RearBodyDrop);
        file.Pass(ref Stance.RearWheelScale);
        file.Pass(ref Stance.RearWheelWidth);
        file.Pass(ref Tires.RearWidthScale);
        file.Pass(ref Tires.RearAspectRatioPercent);
        file.Pass(ref FrontLightWeaveAnimationId);
        file.Pass(ref FrontLightWeaveColorId);
        file.Pass(ref RearLightWeaveAnimationId);
        file.Pass(ref RearLightWeaveColorId);
        file.Pass(ref RimLipColorId);
        file.Pass(ref RimLipFinishId);
        // Whatever is read next from the same reader, such as the score splits, begins right after
        // this text. One field too many or too few here would misplace it.
        file.Pass(ref PaintShiftColorId);
    }
}
