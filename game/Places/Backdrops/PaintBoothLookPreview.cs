using Vantor.Car.Preview;
using Vantor.Environment;
using Vantor.Rendering;

namespace Vantor.Places;

public enum BoothLook { Showroom, Day, Sunset, Night }

/// <summary>Lets the player judge a paint job out of doors: the booth's walls give way to a terrace under the sky, and only its floor stays.</summary>
public sealed class PaintBoothLookPreview : Component
{
    /// <summary>A place's haze begins this far from the eye.</summary>
    const float HazeStart = 5f;

    static readonly ShaderId LandId = "_Land";

    [Authored] Place room;

    /// <summary>The part of the room that stays.</summary>
    [Authored] Node roomModel;

    /// <summary>What stands round it out of doors.</summary>
    [Authored] Node terrace;
    [Authored] EnvironmentAtmosphereSettings dayLook, sunsetLook, nightLook;
    [Authored] Material daySky, sunsetSky, nightSky;
    [Authored(Optional = true)] Camera boothCamera;
    [Authored(Optional = true)] PaintBoothBackdrop backdrop;
    [Authored] float floorFadeStart = 11f, floorFadeEnd = 22f, dipIn = 0.12f, dipOut = 0.2f;

    BoothLook shown;
    Texture? roadReflection;
    Color dipColor, veil;

    /// <summary>How far the veil has come down, from 0 to 1.</summary>
    float cover;

    public static event Action<PaintBoothLookPreview?> ActiveChanged;
    public event Action<BoothLook> Changed;

    public static PaintBoothLookPreview? Active { get; private set; }

    /// <summary>The look that is shown, or is about to be.</summary>
    public BoothLook Current { get; private set; }

    public EnvironmentAtmosphereSettings? LookFor(BoothLook look) =>
        look switch { BoothLook.Day => dayLook, BoothLook.Sunset => sunsetLook, BoothLook.Night => nightLook, _ => null };

    public Material? SkyFor(BoothLook look) =>
        look switch { BoothLook.Day => daySky, BoothLook.Sunset => sunsetSky, BoothLook.Night => nightSky, _ => null };

    /// <summary>Changes under a short dip of colour. False for a look that the booth does not have.</summary>
    public bool Show(BoothLook look)
    {
        if (!Has(look)) return false;
        if (look == Current) return true;
        (Current, dipColor) = (look, LookFor(look)?.fogColor ?? boothCamera?.background ?? Color.White);
        Changed.Raise(look);
        return true;
    }

    public bool ShowNow(BoothLook look)
    {
        if (!Has(look)) return false;
        Settle(look);
        Changed.Raise(look);
        return true;
    }

    protected override void OnEnable() => ActiveChanged.Raise(Active = this);

    protected override void OnDisable()
    {
        Settle(BoothLook.Showroom);
        if (Active == this) ActiveChanged.Raise(Active = null);
    }

    // A look that is asked for while the veil lifts brings it down again from where it is.
    protected override void OnFrame()
    {
        bool changing = shown != Current;
        if (!changing && cover == 0f) return;
        veil = cover == 0f ? dipColor : Color.Lerp(veil, dipColor, Time.UnscaledFrame / dipIn);
        cover = Maths.MoveTowards(cover, changing ? 1f : 0f, Time.UnscaledFrame / MathF.Max(changing ? dipIn : dipOut, 0.0001f));
        if (cover >= 1f) Apply(Current);
        backdrop?.SetDip(veil, Maths.SmoothStep(cover));
    }

    /// <summary>What a car mirrors out of doors: the sky above, and dark land below.</summary>
    static Texture PaintReflection(EnvironmentAtmosphereSettings look, Color land)
    {
        const int side = 4, top = 2, bottom = 3;
        var cube = Texture.Cube(side);
        Span<Color32> texels = cube.Edit<Color32>();
        for (int i = 0; i < texels.Length; i++)
        {
            var (face, row) = (i / (side * side), i / side % side);
            Color seen = face == top ? look.skyColors[0] : face == bottom || row >= side / 2 ? land : look.skyColors[^(side / 2 - row)];
            texels[i] = seen.WithAlpha(0f);
        }
        return cube;
    }

    bool Has(BoothLook look) => look == BoothLook.Showroom || LookFor(look) != null;

    void Settle(BoothLook look)
    {
        (Current, cover) = (look, 0f);
        backdrop.OrNull()?.SetDip(dipColor, 0f);
        Apply(look);
    }

    void Apply(BoothLook look)
    {
        if (look == shown) return;
        shown = look;
        roadReflection?.Destroy();
        roadReflection = null;
        foreach (var renderer in room.Node.FindAllInChildren<Renderer>().Where(renderer => !renderer.Node.IsWithin(roomModel)))
            renderer.Enabled = look == BoothLook.Showroom;
        terrace.Active = look != BoothLook.Showroom;
        boothCamera?.Node.Get<FloorMirror>()?.Redraw();
        if (look == BoothLook.Showroom) RestoreRoom();
        else StepOutside(LookFor(look)!, SkyFor(look));
    }

    void StepOutside(EnvironmentAtmosphereSettings look, Material? sky)
    {
        Color land = sky?.Properties.GetColor(LandId) ?? look.fogColor;
        AtmosphereBaseline.Apply(this, look);
        SceneLighting.Fog = SceneLighting.Fog with { Enabled = true, Mode = FogMode.Linear, Start = floorFadeStart, End = floorFadeEnd };
        roadReflection = PaintReflection(look, land);
        StageReflections.Bind(roadReflection, roadReflection, yawDegrees: 0f, look.reflectionIntensity);
        backdrop?.ShowSky(sky);

        // The floor's baked lamps stand in for the sun or the moon.
        Color light = look.ambientSkyColor, haze = land.WithAlpha(1f / (floorFadeEnd - HazeStart));
        room.Relight([light * look.coolSide, Color.Black, light * look.warmSide * 0.6f, Color.Black], haze);
    }

    void RestoreRoom()
    {
        StageReflections.Clear();
        AtmosphereBaseline.Release(this);
        backdrop.OrNull()?.HideSky();
        room.Relight(room.lights, room.air);
        if (room.IsRunning && room.Node.IsActiveInTree) room.Apply();
    }
}
