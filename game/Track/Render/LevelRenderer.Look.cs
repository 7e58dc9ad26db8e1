using Vantor.Environment;

namespace Vantor.Track;

// The time of day and the weather that the level is shown in. The choice outlives a rebind.
public sealed partial class LevelRenderer
{
    static readonly ShaderId LookKindId = "_VantorLookKind", SunsetKeyword = "VANTOR_SUNSET";

    static LevelRenderer? lookOwner;

    [Authored] int lookIndex = -1;

    /// <summary>The one sky layer to draw, or -1 for all.</summary>
    [Authored] public int skySolo = -1;

    int sunDirection = -1;
    bool effectsDirty;

    public LevelSky? Sky => (level ?? game)?.sky;
    public LevelLook? Look => Sky?.Look(lookIndex);
    public LevelSkyDrawer? SkyDrawer { get; private set; }
    [AllowNull] public LevelLookEffects Effects { get; private set; }

    float SunCoverHere => Look?.sunMesh == null ? 1f : level.sunCover?.At(CurrentCell, sunDirection) ?? 0f;

    /// <summary>False when the level has no such look; it then shows its default one.</summary>
    public bool SetLook(TrackTimeOfDay time, TrackWeather weather)
    {
        int index = Sky?.IndexOf(time, weather) ?? -1;
        SetLook(index);
        return index >= 0;
    }

    public void SetLook(int index)
    {
        lookIndex = index;
        if (Look != null) SetLampsLit(Look.lampsLit);
        ApplyLook();
    }

    public void ApplyLook()
    {
        var look = Look;
        SkyDrawer?.Show(Sky, look, skySolo);
        float rainy = look?.weather == TrackWeather.Rain ? 1f : 0f, sunset = look?.time == TrackTimeOfDay.Sunset ? 1f : 0f;
        PublishLookKind(this, rainy, sunset);
        ApplyWeather();
        AtmosphereBaseline.Apply(this, look != null ? look.atmosphere : (level ?? game)?.look);
        effectsDirty = true;
    }

    /// <summary>Shows the effects of a changed look now, rather than after this frame's updates.</summary>
    public void ShowEffectsNow()
    {
        if (!effectsDirty || !IsBound) return;
        effectsDirty = false;
        sunDirection = Look?.sunMesh is { } sun && level.sunCover != null ? level.sunCover.DirectionOf(sun.Bounds.Center) : -1;
        Forest.Show(Look?.atmosphere ?? level.look);
        Effects.Show(Sky, Look, Node.FindInParents<RaceTrack>(), level);
        Effects.CellChanged(SunCoverHere);
    }

    static void PublishLookKind(LevelRenderer? owner, float rainy, float sunset)
    {
        lookOwner = owner;
        Shader.Globals.Set(LookKindId, new Vector4(rainy, sunset, 0f, 0f));
        Shader.SetGlobalKeyword(SunsetKeyword, sunset > 0f);
    }

    void ReleaseLook()
    {
        AtmosphereBaseline.Release(this);
        if (lookOwner == this) PublishLookKind(null, rainy: 0f, sunset: 0f);
    }
}
