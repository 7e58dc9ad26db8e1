/*
 * Throws sheets of water from the heels of the wheels on a wet road. SetWet calls BuildSpray in
 * rain to make one particle system that all wheels share; while that yields null, OnLateFrame
 * leaves EmitSpray out. Otherwise it calls EmitSpray once a frame for each living wheel, with a
 * plume made of road wetness, speed and slide. Each wheel keeps its unspent fraction of a sheet in
 * sprayAccumulators.
 */
using Vantor.Environment;

namespace Vantor.Car.Effects;

public sealed partial class SimpleTyreSmoke
{
    const int SprayMaxParticles = 220, MostSprayInFrame = 6;
    const float SprayInherit = 0.65f;

    static readonly Vector2 SprayLifetime = new(0.25f, 0.45f), SpraySize = new(0.3f, 0.6f);

    /// <summary>
    /// Metres a second over the ground: halfway, at 19.5, the speed's part of the plume is 0.5.
    /// </summary>
    [Authored] public float sprayStartSpeed = 5f, sprayFullSpeed = 34f;
    /// <summary>
    /// The boost also raises the ceiling of the mist's rate, which OnLateFrame takes as boost + 1.
    /// </summary>
    [Authored] public float frontSprayShare = 0.45f, slideSprayBoost = 1.4f;

    /// <summary>Sheets of water a second, from a rear wheel at full speed.</summary>
    [Authored] public float sprayRate = 45f;
    [Authored] public Color sprayTint = new(0.9f, 0.92f, 0.94f, 0.28f);

    readonly float[] sprayAccumulators = new float[CarWheels.Count];
    ParticleSystem? spray;

    static Texture? SpraySheet => WorldRainController.LoadSprite("TyreSpray_Sheet");

    public static void UploadSpray()
    {
        // Rain is asked first, so a dry race does not load the sheet.
        if (WorldRainController.IsRaining && SpraySheet is { } sheet) Graphics.Upload(sheet);
    }

    ParticleSystem? BuildSpray()
    {
        Texture? sheet = SpraySheet;
        // A copy, because the settings below are the spray's own and OnDestroy destroys the
        // material.
        if (sheet == null || Assets.Load<Material>("Weather/RainSprite")?.Copy() is not { } material) return null;
        sheet.Wrap = TextureWrap.Clamp;
        material.Name = "RainSpray";
        material.Properties.Set("_BaseMap", sheet);
        material.Properties.Set("_Flipbook", new Vector4(4, 2, 0, 8));
        material.Properties.Set("_FrameByRandom", 1f);
        material.Properties.Set("_AlphaFromBrightness", 1f);
        material.Properties.Set("_SoftFade", 0.15f);
        material.Properties.Set("_LampScatter", 0.3f);
        return new Node("RainSpray", Node).Add(new ParticleSystem
        {
            Material = material,
            PictureHeights = new Vector2(0.25f, 1f),
            maxParticles = SprayMaxParticles,
            startLifetime = SprayLifetime,
            startSize = SpraySize,
            startColor = sprayTint,
            gravity = 0.6f,
            colorOverLife = new Gradient([new(Color.White, 0f)], [new(0f, 0f), new(1f, 0.12f), new(0.7f, 0.55f), new(0f, 1f)]),
            facing = ParticleFacing.Stretched,
            stretchBySpeed = 0.03f,
            stretchBySize = 1.4f,
        });
    }

    void EmitSpray(int wheel, float plume, Vector3 velocity)
    {
        ref float owed = ref sprayAccumulators[wheel];
        // At 60 frames a second a plume of 1 adds 0.75 a frame, so three sheets leave in four
        // frames.
        owed = plume > 0.001f ? owed + Time.Frame * plume * sprayRate : 0f;
        int count = Math.Min((int)owed, MostSprayInFrame);
        // Only the fraction is kept: whole sheets above the frame's cap are dropped, or a slow
        // frame would be followed by a burst.
        owed %= 1f;

        Vector3 forward = GroundFx.FlatForward(Node), right = Vector3.Cross(Vector3.Up, forward), hub = wheels[wheel].Node.Position;
        Vector3 outwards = right * Maths.Sign(Vector3.Dot(hub - Node.Position, right));
        // With a radius of 0.3 this lies 0.22 below the hub and 0.24 behind it.
        Vector3 heel = hub + Vector3.Down * (MathF.Max(ContactRadius - ContactLift, 0f) - 0.06f) - forward * (0.8f * ContactRadius);
        for (int i = 0; i < count; i++)
        {
            Particle sheet = spray!.NewParticle();
            sheet.Position = heel + outwards * Chance.Range(-0.05f, 0.1f);
            // At 34 m/s a sheet keeps 22.1 and loses 3 to 6 more, so it drops back from the car at
            // 15 to 18 m/s.
            sheet.Velocity = velocity * SprayInherit - forward * Chance.Range(3f, 6f)
                + Vector3.Up * Chance.Range(0.8f, 2.2f) + outwards * Chance.Range(-0.3f, 1f);
            // From 0.7 of the drawn size for a faint plume to 1.3 at a plume of 2 or more.
            sheet.Size *= MathF.Min(plume, 2f) * 0.3f + 0.7f;
            spray.Emit(sheet);
        }
    }
}
