/*
 * Drives a tyre source from four sliders and three buttons. OnFirstFrame saves the tyre's state
 * and loads the sliders from it; from then on OnFrame reads the controls, configures the tyre and
 * writes the labels, error and report. The button handlers change just fields and sliders, which
 * the next OnFrame carries to the tyre.
 */
namespace Vantor.Car.Look;

/// <summary>A sample for makers: sliders that fit a tyre live, and what it cost to build.</summary>
public sealed class TireDemoPanel : Component
{
    /// <summary>
    /// The order is shared by sliders, sliderLabels, OnFrame and Take, which all go by index, so a
    /// change here must be made in each.
    /// </summary>
    static readonly (string Name, float Least, float Most)[] Figures =
    [
        ("Tire width (mm)", 145f, 325f), ("Aspect ratio (%)", 25f, 70f), ("Rim diameter (in)", 12f, 22f), ("Rim width (in)", 5f, 12f),
    ];

    [Authored(Optional = true)] public TireMeshSource target;
    [Authored] Slider[] sliders = [];
    [Authored] Text[] sliderLabels = [];
    [Authored] Button nextDesign, nextQuality, reset;
    [Authored] Text error, report;

    TireSpec saved;
    TireAppearance savedLook, look;
    TireQuality quality;

    protected override void OnCreate()
    {
        nextDesign.Clicked += () => look.Design = Next(look.Design);
        nextQuality.Clicked += () => quality = Next(quality);
        reset.Clicked += () => Take(saved, savedLook);
    }

    protected override void OnFirstFrame()
    {
        foreach (var (slider, figure) in sliders.Zip(Figures)) slider.SetRange(figure.Least, figure.Most);
        // Without a tyre the ranges are set but nothing is saved or loaded.
        if (!target.IsAlive()) return;
        (saved, savedLook, quality) = (target.Spec, target.Appearance, target.Quality);
        Take(saved, savedLook);
    }

    protected override void OnFrame()
    {
        if (!target.IsAlive()) return;
        // Starts from the saved spec, so values without a slider stay as they were at the start.
        TireSpec spec = saved with
        {
            SectionWidthMm = sliders[0].Value,
            AspectRatioPercent = sliders[1].Value,
            RimDiameterInches = sliders[2].Value,
            RimWidthInches = sliders[3].Value,
        };
        target.TryConfigure(spec, target.Shape, look, quality, out string? fault);
        for (int i = 0; i < Figures.Length; i++) sliderLabels[i].Value = $"{Figures[i].Name}: {sliders[i].Value:F1}";
        // A refused spec leaves its message up until a later frame passes, which clears it.
        error.Value = fault ?? "";
        report.Value = $"""
            Outside: {target.Dimensions.OuterDiameterMeters * 1000f:F1} mm
            Mesh: {target.VertexCount} vertices / {target.TriangleCount} triangles
            Build count: {target.BuildCount} (stays still when controls do)
            """;
    }

    /// <summary>
    /// Wraps round: EmberSpec, at index 9 of 10, gives (9 + 1) % 10 = 0, which is RoadSport.
    /// </summary>
    static T Next<T>(T value) where T : struct, Enum
    {
        T[] all = Enum.GetValues<T>();
        return all[(Array.IndexOf(all, value) + 1) % all.Length];
    }

    /// <summary>
    /// Leaves quality alone, so a reset keeps the one last chosen.
    /// </summary>
    void Take(TireSpec spec, TireAppearance appearance)
    {
        float[] values = [spec.SectionWidthMm, spec.AspectRatioPercent, spec.RimDiameterInches, spec.RimWidthInches];
        foreach (var (slider, value) in sliders.Zip(values)) slider.Value = value;
        look = appearance;
    }
}
