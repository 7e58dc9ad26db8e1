/*
 * Shows rain striking the ground in view. BuildSplashes makes the splash system, painted or plain,
 * and a ripple system only where its sheet and the sprite material exist. EmitSplashes turns the
 * rain's intensity into a number of rays each frame, throws them down ahead of the camera and
 * hands each fitting hit to Splash, which emits the particles one by one. The fraction in
 * splashesDue carries over between frames.
 */
namespace Vantor.Environment;

// Where the rain lands: splashes and ripples at the points that rays find on the ground ahead of the camera.
public sealed partial class WorldRainController
{
    /// <summary>
    /// Rays start 4 above the eye, so they find ground from there down to 36 below it.
    /// </summary>
    const float GroundRayStartAbove = 4f, GroundRayLength = 40f;
    const float SplashLift = 0.06f, RippleLift = 0.02f;

    /// <summary>Columns, rows, first frame and number of frames of the sheets.</summary>
    static readonly Vector4 Flipbook = new(4f, 2f, 0f, 8f);

    [Authored] float splashesPerSecond = 70f, rippleShare = 0.6f;
    [Authored] int maxSplashRaycastsPerFrame = 4;

    // Each from its least to its most.
    [Authored] Vector2 splashDistance = new(5f, 16f);
    [Authored] Vector2 splashLifetime = new(0.3f, 0.6f), splashSize = new(0.2f, 0.45f);
    [Authored] Vector2 rippleLifetime = new(0.55f, 0.8f), rippleSize = new(0.3f, 0.8f);

    [Authored] Color splashColor = new(0.9f, 0.92f, 0.94f, 0.45f);

    /// <summary>The first draws plain splashes where there is no sheet for the second to play.</summary>
    [Authored] Material splashMaterial, spriteMaterial;

    /// <summary>
    /// Ripples stay null without their sheet, and Splash then leaves them out.
    /// </summary>
    ParticleSystem splashes, ripples;
    bool paintedSplash;
    float splashesDue;

    void BuildSplashes()
    {
        var painted = SpriteMaterial("Rain_SplashSprite", LoadSprite("RainSplash_Flipbook"));
        paintedSplash = painted != null;
        if ((painted ?? splashMaterial) == null) Log.Error("[WorldRainController] No splash material assigned: splashes are not drawn.");
        splashes = new Node("Rain_Splashes", visuals).Add(BuildSplashSystem(painted ?? splashMaterial));
        if (SpriteMaterial("Rain_RippleSprite", LoadSprite("RainRipple_Flipbook")) is { } ripple)
            ripples = new Node("Rain_Ripples", visuals).Add(BuildRippleSystem(ripple));
    }

    /// <summary>
    /// Null when the sheet or the material is missing, which the callers take as a sign to draw
    /// plain splashes or no ripples. The copy leaves the authored material as it is.
    /// </summary>
    Material? SpriteMaterial(string name, Texture? sheet)
    {
        if (sheet == null || spriteMaterial == null) return null;
        // Keeps the sheet's opposite edge from showing at the border of the outer frames.
        sheet.Wrap = TextureWrap.Clamp;
        var material = spriteMaterial.Copy();
        material.Name = name;
        material.Properties.Set("_BaseMap", sheet);
        material.Properties.Set("_Flipbook", Flipbook);
        material.Properties.Set("_FrameByRandom", 0f);
        material.Properties.Set("_AlphaFromBrightness", 1f);
        return material;
    }

    ParticleSystem BuildSplashSystem(Material material)
    {
        var system = NewSystem(material, splashLifetime, splashesPerSecond);
        system.maxScreenSize = 0.2f;
        // A painted splash has an upper side, so it tilts by 8 degrees at most in place of the
        // full turn that NewSystem gives.
        if (paintedSplash) (system.startRotation, system.flip) = (new ParticleRange(-8f, 8f), new Vector2(0.5f, 0f));
        else
        {
            system.otherStartColor = null;
            // A plain splash has no frames to play, so it grows from 0.5 to 1.8 of its size and
            // fades away instead.
            system.sizeOverLife = new Curve(new(0f, 0.5f, 0f, 3f), new(1f, 1.8f));
            system.colorOverLife = new Gradient { alphaKeys = [new(0f, 0f), new(alpha: 1f, time: 0.15f), new(alpha: 0f, time: 1f)] };
        }
        return system;
    }

    ParticleSystem BuildRippleSystem(Material material)
    {
        // Ripples come with only a share of the splashes, so their system is sized for that lower
        // rate.
        var system = NewSystem(material, rippleLifetime, splashesPerSecond * rippleShare);
        (system.facing, system.flip) = (ParticleFacing.Flat, new Vector2(0.5f));
        return system;
    }

    /// <summary>
    /// Holds what can be alive together at the full rate, and 8 more. Ripples that live up to 0.8 s
    /// at 42 a second need 34, so 42 in all.
    /// </summary>
    ParticleSystem NewSystem(Material material, Vector2 lifetime, float perSecond) => new()
    {
        Material = material,
        startLifetime = Vector2.Max(lifetime, new Vector2(0.05f)),
        startRotation = new ParticleRange(0f, 360f),
        startColor = splashColor,
        otherStartColor = splashColor.Faded(0.35f),
        maxParticles = Maths.CeilToInt(Math.Max(lifetime.X, lifetime.Y) * perSecond) + 8,
    };

    void EmitSplashes(Vector3 eye, Vector3 ahead, float dt)
    {
        if (EffectiveIntensity <= 0.001f) return;
        splashesDue += splashesPerSecond * EffectiveIntensity * dt;
        // At 70 a second and full intensity, a frame of 1/60 s owes 1.17: one ray is due now and
        // 0.17 waits for the next frame.
        int due = (int)splashesDue;
        splashesDue -= due;

        // Those beyond the budget of rays are dropped, so that one slow frame does not make the next slower.
        float halfView = MathF.Atan(MathF.Tan(camera.fieldOfView / 2f * Maths.Deg2Rad) * camera.Aspect) * Maths.Rad2Deg;
        for (int ray = Math.Min(due, Math.Max(maxSplashRaycastsPerFrame, 1)); ray > 0; ray--)
        {
            // Squaring draws the splashes nearer, where they are seen best: a chance of 0.5
            // becomes 0.25 and gives 7.75 between 5 and 16, not 10.5.
            float distance = Maths.Lerp(splashDistance.X, splashDistance.Y, Maths.Square(Chance.Value));
            if (coverHint is { } here && RoadWetAt(here + distance) < 1f) continue;     // a roof ahead keeps its road dry
            // The camera's field of view is its vertical one, so halfView is worked out through
            // the aspect: 60 degrees at 16:9 give about 46 to either side.
            var above = eye + Turn.AboutUp(Chance.Range(-halfView, halfView)) * ahead * distance + Vector3.Up * GroundRayStartAbove;
            // A hit on something that has a body leaves no splash.
            if (Physics.Raycast(above, Vector3.Down, out var hit, GroundRayLength, groundMask) && hit.Body == null) Splash(hit);
        }
    }

    void Splash(in RayHit hit)
    {
        float size = Chance.Range(splashSize.X, splashSize.Y);
        var bounce = new Vector3(Chance.Range(-0.3f, 0.3f), Chance.Range(0.3f, 0.7f), Chance.Range(-0.3f, 0.3f));
        // The centre is raised with the size, so that a larger splash does not sink into the
        // ground: a painted one of 0.4 sits 0.18 above the hit. Only plain ones move; painted ones
        // play their frames on the spot.
        splashes.Emit(splashes.NewParticle() with
        {
            Position = hit.Point + Vector3.Up * (size * (paintedSplash ? 0.3f : 0.25f) + SplashLift),
            Velocity = paintedSplash ? Vector3.Zero : bounce,
            Size = size,
        });
        if (ripples == null || !Chance.Roll(rippleShare)) return;
        // Lifted along the ground's normal, also on a slope, so that the flat ripple does not lie
        // in the same plane as the road and flicker.
        ripples.Emit(ripples.NewParticle() with
        {
            Position = hit.Point + hit.Normal * RippleLift,
            Size = Chance.Range(rippleSize.X, rippleSize.Y),
        });
    }
}
