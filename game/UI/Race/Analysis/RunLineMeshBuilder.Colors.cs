/*
 * Gives each sample of a run its colour under the chosen lens. SampleColors takes the lens and
 * sends a score, a share of the run's own speed range or a gain on the best run through the
 * matching colour method, and Paint writes the result into the mesh. Grades of corners and kinds
 * of incident have fixed colours from the same palette.
 */
using Vantor.Race;

namespace Vantor.UI.Race;

/// <summary>What the colour of a run's line tells.</summary>
public enum RunLens { Rating, Speed, VsBest }

public static partial class RunLineMeshBuilder
{
    /// <summary>Seconds a second that show as all gain or all loss, measured over so many samples to each side.</summary>
    const float FullDeltaRate = 0.25f;
    const int DeltaWindow = 4;

    public static readonly Color BadColor = new(1f, 0.22f, 0.36f), MidColor = new(1f, 0.76f, 0.16f), GoodColor = new(0.3f, 1f, 0.45f);
    public static readonly Color SlowColor = new(0.56f, 0.4f, 1f), MidSpeedColor = new(0.36f, 0.85f, 1f), FastColor = new(1f, 0.97f, 0.7f);
    public static readonly Color LevelColor = new(0.8f, 0.84f, 0.9f);

    public static Color ScoreColor(float score01) => Scale(BadColor, MidColor, GoodColor, score01);

    public static Color SpeedColor(float share) => Scale(SlowColor, MidSpeedColor, FastColor, share);

    public static Color DeltaColor(float gain) => Color.Lerp(LevelColor, gain >= 0f ? GoodColor : BadColor, MathF.Abs(gain));

    /// <summary>
    /// Good lies between the other two: 0.78 is 56% of the way from MidColor to GoodColor. A grade
    /// without a case of its own is shown as bad.
    /// </summary>
    public static Color GradeColor(CornerGrade grade) => grade switch
    {
        CornerGrade.OK => MidColor,
        CornerGrade.Good => ScoreColor(0.78f),
        CornerGrade.Perfect => GoodColor,
        _ => BadColor,
    };

    public static Color EventColor(RunEventKind kind) => kind switch
    {
        RunEventKind.WallContact or RunEventKind.Damage => BadColor,
        RunEventKind.OverRotation => MidColor,
        RunEventKind.Overtaken => SlowColor,
        _ => GoodColor,
    };

    /// <summary>For each sample, from -1 where the run fell back fastest against the best to 1 where it gained.</summary>
    public static float[] DeltaGains(RunAnalysisData run)
    {
        var gains = new float[run.Samples.Count];
        // Without a best profile the loop does not run, and the zeros left in the array come out
        // as LevelColor.
        for (int i = 0; i < gains.Length && run.HasBestProfile; i++)
        {
            (int low, int high) = (Math.Max(i - DeltaWindow, 0), Math.Min(i + DeltaWindow, gains.Length - 1));
            // The window is cut off at the ends of the run: sample 10 is measured from 6 to 14,
            // sample 1 from 0 to 5.
            float seconds = run.Samples[high].Time - run.Samples[low].Time;
            // A growing delta is a loss. If it rises by 0.1 s over a window of 0.8 s, the rate is
            // -0.125 and the gain -0.5. Where hardly any time passes, the gain stays 0 instead of
            // dividing by next to nothing.
            if (seconds > 0.001f)
                gains[i] = Maths.ClampSigned((run.DeltaAtSample(low) - run.DeltaAtSample(high)) / seconds / FullDeltaRate);
        }
        return gains;
    }

    /// <summary>
    /// The middle colour sits at a share of 0.5: 0.25 is halfway from low to middle, 0.75 halfway
    /// from middle to high.
    /// </summary>
    static Color Scale(Color low, Color middle, Color high, float share) =>
        share < 0.5f ? Color.Lerp(low, middle, 2f * share) : Color.Lerp(middle, high, 2f * share - 1f);

    static IEnumerable<Color> SampleColors(RunAnalysisData run, RunLens lens)
    {
        run.SpeedRange(0, run.Samples.Count - 1, out float slowest, out float fastest);
        // A sample without a score counts as 1 and is painted good, so a run with no scores has an
        // evenly good line.
        return lens switch
        {
            RunLens.Speed => run.Samples.Select(sample => SpeedColor(Maths.InverseLerp(slowest, fastest, sample.Speed))),
            RunLens.VsBest => DeltaGains(run).Select(DeltaColor),
            _ => run.Samples.Select((_, i) => ScoreColor(i < run.Scores?.Length ? run.Scores[i] : 1f)),
        };
    }
}
