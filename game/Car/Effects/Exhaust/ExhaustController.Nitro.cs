/*
 * Drives the nitro look of the exhaust from the vehicle's boost. PresentNitro turns the boost into
 * a flame strength, a palette and a smoke rate. The strength and the last palette are kept between
 * calls, so flames can outlast the boost and are recoloured only on a change. The tail smoke is
 * built at the first boost and then only started and stopped.
 */
using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.Car.Effects;

// Under nitro the flames burn on in the boost's colour, and smoke streams from the tail.
public sealed partial class ExhaustController
{
    /// <summary>How strongly the flames already burn just before a boost.</summary>
    const float WindUpFlame = 0.5f;

    /// <summary>
    /// Stands in when no body box was baked; the trail then sits at height -0.05 + 0.28 * 1.3 =
    /// 0.314 and at z = -2.1 - 0.3 = -2.4.
    /// </summary>
    static readonly Bounds UsualBody = new(new(0f, 0.6f, 0f), new(1.8f, 1.3f, 4.2f));

    static readonly Gradient TrailFade = new(
        [new(new(1f, 0.65f, 0.4f), 0f), new(Color.White, 0.5f)], [new(0f, 0f), new(1f, 0.2f), new(0f, 1f)]);

    /// <summary>Puffs a second, and what each stage of the boost adds.</summary>
    [Authored] public float nitroTrailRate = 35f, nitroTrailRatePerStage = 10f;

    float nitroFlameStrength;
    /// <summary>
    /// Holds the boost colour last applied, not the boost stage; 0 means the exhaust's own tints.
    /// </summary>
    int appliedNitroFlamePaletteStage;
    ParticleSystem? nitroRearSmoke;

    /// <summary>How near the car is to a boost that has been announced, from 0 to 1.</summary>
    public float NitroWindUp01 { get; set; }

    void PresentNitro()
    {
        NitroController? nitro = source.Nitro;
        // A suspended boost counts as stage 0 and stops the smoke, while the flame value below
        // asks only for IsActive.
        int stage = nitro is { IsActive: true, IsSuspended: false } ? nitro.CurrentBoostStage : 0;
        NitroSettings? settings = NitroSettings.LoadDefault();
        float value = nitro is { IsActive: true } && settings != null
            ? nitro.EvaluateStageValue(settings.stage1FlameScale, settings.stage2FlameScale, settings.stage3FlameScale)
            : 0f;
        // Relative to the third stage's scale, so that stage gives 1; without settings it is 0 / 1
        // = 0.
        float strength = Clamp01(value / MathF.Max(0.001f, settings?.stage3FlameScale ?? 1f));
        // The larger wins: a full wind-up alone asks for 0.5, and a stronger boost overrides it.
        nitroFlameStrength = Dying(nitroFlameStrength, MathF.Max(strength, WindUpFlame * NitroWindUp01));
        // The boost's colour stays until the strength reaches 0, so dying flames keep their hue.
        int colour = nitroFlameStrength > 0f ? nitro?.BoostColour ?? 0 : 0;
        if (colour != appliedNitroFlamePaletteStage) WearPalette(appliedNitroFlamePaletteStage = colour);
        DriveTrail(stage);
    }

    void WearPalette(int stage)
    {
        Color hue = NitroColours.Of(stage);
        if (stage <= 0) ApplyPalette(flameTint, flameCoreTint, flameSheathTint);
        else ApplyPalette((hue * 2.2f).WithAlpha(1f), (Color.Lerp(hue, Color.White, 0.68f) * 3f).WithAlpha(1f), (hue * 1.45f).WithAlpha(1f));
    }

    void DriveTrail(int stage)
    {
        if (stage <= 0)
        {
            nitroRearSmoke?.Stop();
            return;
        }
        // A failed build leaves null, so the next call tries again.
        nitroRearSmoke ??= BuildTrail();
        if (nitroRearSmoke == null) return;
        // With the default rates, stage 1 gives 45 puffs a second and stage 3 gives 65.
        nitroRearSmoke.rate = nitroTrailRate + nitroTrailRatePerStage * stage;
        nitroRearSmoke.Play();
    }

    ParticleSystem? BuildTrail()
    {
        if (!car.IsAlive()) return null;
        if (!WindLineBakeData.CollectBody(car.Node, out Bounds body)) body = UsualBody;
        var trail = new Node("NitroTrail", car.Node)
        {
            Layer = car.Node.Layer,
            LocalPosition = new(body.Center.X, body.Min.Y + 0.28f * body.Size.Y, body.Min.Z - 0.3f),
            LocalRotation = Turn.AboutUp(180f),
        };
        // The parent is turned half round, so forward here leads away from the car.
        return new Node("RearBoostSmoke", trail) { Layer = trail.Layer, LocalPosition = Vector3.Forward * 0.35f }.Add(new ParticleSystem
        {
            Material = smokeMaterial,
            startLifetime = new(0.22f, 0.38f),
            startSpeed = new(2.5f, 4f),
            startSize = new(0.35f, 0.65f),
            startRotation = new(0f, 360f),
            startColor = new(0.26f, 0.28f, 0.32f, 0.32f),
            maxParticles = 48,
            shape = EmitterShape.Cone(18f, 0.18f),
            colorOverLife = TrailFade,
            sizeOverLife = Curve.Linear(0f, 0.6f, 1f, 1.7f),
            noise = new(0.3f, 2f, 0f),
            sortByDistance = true,
        });
    }
}
