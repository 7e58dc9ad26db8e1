/*
 * Evaluates each row's stat for a car and, if there is one, a rival, then draws the result as a
 * staggered reveal. Bind stores in every Row who leads and how many pips to light, and ends with
 * Reveal(1f), so the grid is complete unless the caller then animates it. Reveal only reads those
 * stored results, so it can be called each frame with a progress from 0 to 1, but only after Bind.
 */
namespace Vantor.UI.Widgets;

/// <summary>A car's four ratings as rows of pips. Against a rival, the rows that it wins light up and those it loses step back.</summary>
public sealed class VersusStatGrid : Component
{
    // Shares of the whole reveal.
    const float RowDelay = 0.15f, RowLength = 0.55f;

    [Authored] Row[] rows = [];
    [Authored] Color litColor = Color.White, leadColor = Color.White, valueColor = Color.White, leadValueColor = Color.White;
    [Authored] float trailingAlpha = 0.38f;

    public void Bind(
        CarDefinition? car, IReadOnlyList<VehicleUpgradeDefinition> build,
        CarDefinition? rival, IReadOnlyList<VehicleUpgradeDefinition> rivalBuild)
    {
        foreach (Row row in rows)
        {
            float mine = car == null ? 0f : CarPerformanceRatings.Evaluate(car, row.stat, build), shown = MathF.Round(mine);
            float theirs = car == null || rival == null ? mine : CarPerformanceRatings.Evaluate(rival, row.stat, rivalBuild);
            // Compares the rounded ratings, so the verdict agrees with the printed numbers: 71.6
            // against 72.3 both show 72 and give 0, a tie. Without a rival the two are equal,
            // which also gives 0.
            row.Lead = shown.CompareTo(MathF.Round(theirs));
            row.Lit = MathF.Round(mine * row.segments.Pips / 100f);
            (row.value.Value, row.value.Color) = ($"{shown}", row.Lead > 0 ? leadValueColor : valueColor);
            row.segments.Color = row.Lead > 0 ? leadColor : litColor;
        }
        Reveal(1f);
    }

    public void Reveal(float progress)
    {
        for (int i = 0; i < rows.Length; i++)
        {
            Row row = rows[i];
            // Row i runs from 0.15 * i to 0.15 * i + 0.55, so a fourth row ends exactly at 1,
            // while a fifth would stop at about 0.73. The verdict fades in over the last 15% of
            // the row's own time.
            float t = Maths.Clamp01((progress - RowDelay * i) / RowLength), verdict = Maths.Clamp01((t - 0.85f) / 0.15f);
            // The small addend keeps a product just under a whole number from losing a pip.
            row.segments.Value = MathF.Min(row.Lit, MathF.Floor(t * row.segments.Pips + 0.001f)) / row.segments.Pips;
            row.group.Alpha = row.Lead < 0 ? Maths.Lerp(1f, trailingAlpha, verdict) : 1f;
            row.highlight.Alpha = row.Lead > 0 ? verdict : 0f;
            row.value.Alpha = Maths.Clamp01(2f * t);
        }
    }

    public sealed class Row
    {
        public CarPerformanceRatingKind stat;
        public OpacityGroup group;
        public LeaningBar segments;
        public Graphic highlight;
        public Text value;

        internal int Lead { get; set; }
        internal float Lit { get; set; }
    }
}
