namespace Vantor.Data;

public enum RimLipMode : byte { Factory, MatchFace, Custom }

/// <summary>How the lip of a rim is finished. Finish and colour count only for a custom one.</summary>
public readonly record struct RimLip(RimLipMode Mode, PaintPreset Finish, PaintColor Color)
{
    public const string MatchFaceId = "match";

    public static RimLip Factory => default;
    public static RimLip MatchFace => new(RimLipMode.MatchFace, default, default);

    public string? ColorId => Mode switch { RimLipMode.Custom => Color.Id, RimLipMode.MatchFace => MatchFaceId, _ => null };
    public string FinishId => Mode == RimLipMode.Custom ? Finish.Id : "";

    public static RimLip Custom(PaintPreset finish, string colorId) =>
        new(RimLipMode.Custom, finish, RimColorCatalog.Resolve(finish.Id, colorId));

    /// <summary>The lip that was stored as <see cref="ColorId"/> and <see cref="FinishId"/>.</summary>
    public static RimLip FromIds(string? colorId, string? finishId, PaintPreset faceFinish) => colorId switch
    {
        null or "" => Factory,
        MatchFaceId => MatchFace,
        _ => Custom(string.IsNullOrEmpty(finishId) ? faceFinish : RimFinishCatalog.GetById(finishId), colorId),
    };

    public PaintPreset EffectiveFinish(PaintPreset faceFinish) => Mode == RimLipMode.Custom ? Finish : faceFinish;

    public bool SameAs(RimLip other) => Mode == other.Mode && FinishId == other.FinishId && ColorId == other.ColorId;
}
