namespace Vantor.Places;

/// <summary>The start line before a run for a record.</summary>
public sealed class RecordPreRaceArea : PreRaceArea;
