/*
 * Turns a driver definition into an opponent made at run time by overwriting its fields in place.
 * ConfigureGeneratedRuntime takes a whole sheet from RivalGenerator and ends in SetGenerated,
 * whose IsGenerated flag makes the other half of the class answer with the generated look and
 * body. The ranked and chase variants change a few fields and leave that flag alone. Call them on
 * a copy of a driver, followed by AdoptGeneratedRuntime if the source may be generated.
 */
namespace Vantor.Data;

// For drivers made at run time; never call these on an authored one, which everybody shares.
public sealed partial class BotDriverDefinition
{
    const int ChaseSeedStep = 486187739;

    CarVisualCustomization generatedVisual;

    public bool IsGenerated { get; private set; }
    public IReadOnlyList<VehicleUpgradeDefinition> GeneratedBuild { get; private set; }
    public float GeneratedDifficulty01 { get; private set; } = 0.5f;

    public void ConfigureGeneratedRuntime(GeneratedRivalSheet? sheet)
    {
        // The generator returns null when it finds no car, and the driver then stays as it was.
        if (sheet == null) return;
        (id, displayName, preferredCar) = (sheet.Id, sheet.DisplayName, sheet.Car);
        (paintPresetId, paintColorId, paintShiftColorId) = (sheet.PaintPresetId, sheet.PaintColorId, "");
        wheel = sheet.Wheel;
        rimFinishId = sheet.RimFinishId;
        rimColorId = sheet.RimColorId;
        stance = sheet.Stance;
        exhaustPart = sheet.Exhaust;
        spoiler = sheet.Spoiler;
        muffler = sheet.Muffler;
        hasGarageMuffler = true;
        decals = [];
        bodyState = "";
        (raceArc, seed) = (sheet.RaceArc, sheet.Seed);
        (aggression, defending, driftFlamboyance) = (sheet.Aggression, sheet.Defending, sheet.DriftFlamboyance);
        // The sheet holds no drift skill, so DriftSkill comes out at 0.5 for a generated rival.
        zoneAccuracy = driftQuality = transferQuality = 0.5f;
        SetGenerated(sheet.Build, sheet.Difficulty01, sheet.Visual);
    }

    /// <summary>A copy of a driver has only the authored fields; this brings over the rest.</summary>
    public void AdoptGeneratedRuntime(BotDriverDefinition source)
    {
        // The copy shares the source's build list. A source that is not generated changes nothing
        // here.
        if (source is { IsGenerated: true }) SetGenerated(source.GeneratedBuild, source.GeneratedDifficulty01, source.generatedVisual);
    }

    public void ConfigureRankedRuntime(RankedBotIdentity identity)
    {
        if (identity == null) return;
        (id, displayName, seed) = (identity.key, identity.displayName, identity.seed);
        // An identity that resolves to no car leaves the driver in the one they had.
        preferredCar = identity.ResolveCar() ?? preferredCar;
        (aggression, defending, driftFlamboyance) = (identity.aggression, identity.defending, identity.driftFlamboyance);
    }

    public void ConfigureChaseRuntime(int rivalNumber, bool rename)
    {
        // Number 7 gives "RIVAL 07"; zero and below give "RIVAL 01".
        if (rename) displayName = $"RIVAL {Math.Max(rivalNumber, 1):00}";
        // XOR undoes itself, so a second call with the same number brings back the old seed.
        // Number 0 leaves the seed alone.
        seed ^= rivalNumber * ChaseSeedStep;
    }

    void SetGenerated(IReadOnlyList<VehicleUpgradeDefinition> build, float difficulty, CarVisualCustomization visual)
    {
        IsGenerated = true;
        GeneratedBuild = build;
        GeneratedDifficulty01 = difficulty;
        generatedVisual = visual;
    }
}
