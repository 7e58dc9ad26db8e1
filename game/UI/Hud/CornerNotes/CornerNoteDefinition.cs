namespace Vantor.UI.Hud;

public enum CornerNoteShape { Numbered, Flat, Square, Acute, Hairpin }

public enum CornerNoteModifier { None, Tightens, Opens, Long }

/// <summary>One corner as it is called out. Distances are metres along the road.</summary>
/// <param name="Direction">-1 turns left, 1 right.</param>
/// <param name="Grade">From 1, the most severe, to 6.</param>
public readonly record struct CornerNoteDefinition(
    int SourceCornerId, float EntryM, float ApexM, float ExitM, int Direction, CornerNoteShape Shape, int Grade)
{
    public CornerNoteModifier Modifier { get; init; }
    public float CornerSpeedKmh { get; init; }
    public float ArrivalSpeedKmh { get; init; }
    public float Severity { get; init; }
    public float HeadingDegrees { get; init; }
    public float RadiusM { get; init; }

    public float LengthM => ExitM - EntryM;
    public bool IsSpecialShape => Shape is CornerNoteShape.Square or CornerNoteShape.Acute or CornerNoteShape.Hairpin;
    public float LeadBiasSeconds => IsSpecialShape ? CornerNoteSettings.SpecialShapeExtraLeadSeconds : 0f;
}
