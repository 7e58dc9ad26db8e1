/*
 * Sets the full price of a paint job by finish and derives smaller jobs from it as a rounded
 * percentage, which rim painting uses as well.
 */
namespace Vantor.Economy;

/// <summary>What paint costs in Silver, by its finish.</summary>
public static class PaintJobCost
{
    const int PriceStep = 50;

    public static int Price(string presetId) => presetId switch
    {
        "gloss" or "plastic" => 1250,
        "satin" => 1750,
        "matte" or "metallic" => 2000,
        "brushed" or "candy" => 2250,
        "chrome" or "colorshift" => 2500,
        "carbon" => 3000,
        "forged" => 3500,
        _ => 1500,
    };

    /// <summary>For a single panel.</summary>
    public static int ElementPrice(string presetId) => ShareOfJob(presetId, percent: 30);

    /// <summary>Nothing when the car would look as it does.</summary>
    public static int Charge(PaintPreset savedPreset, PaintColor savedColor, PaintPreset preset, PaintColor color)
    {
        // A missing shift colour equals an empty one, and a changed shift counts only if the new
        // preset shows it.
        bool shiftChanged = preset.ShowsShift && (savedPreset.ShiftColorId ?? "") != (preset.ShiftColorId ?? "");
        return savedPreset.Id != preset.Id || savedColor.Id != color.Id || shiftChanged ? Price(preset.Id) : 0;
    }

    /// <summary>
    /// Integer arithmetic rounds to the nearest 50: 30 percent of 1250 is 375, plus 25 is 400,
    /// which stays 400.
    /// </summary>
    internal static int ShareOfJob(string presetId, int percent) =>
        (Price(presetId) * percent / 100 + PriceStep / 2) / PriceStep * PriceStep;
}
