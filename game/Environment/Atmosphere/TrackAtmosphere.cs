namespace Vantor.Environment;

/// <summary>Holds a scene under an atmosphere for as long as it is enabled.</summary>
public sealed class TrackAtmosphere : Component
{
    [Authored] public EnvironmentAtmosphereSettings settings;

    public EnvironmentAtmosphereSettings Settings => settings;

    public void Apply()
    {
        if (settings == null) Log.Warning("TrackAtmosphere: no settings asset assigned, scene lighting left untouched.");
        AtmosphereBaseline.Apply(this, settings);
    }

    protected override void OnEnable() => Apply();

    protected override void OnDisable() => AtmosphereBaseline.Release(this);

    protected override void OnDestroy() => AtmosphereBaseline.Release(this);
}
