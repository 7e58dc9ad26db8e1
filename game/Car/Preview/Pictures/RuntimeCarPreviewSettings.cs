using Vantor.Environment;

namespace Vantor.Car.Preview;

/// <summary>How the studio for car pictures is set up. Places and turns count from the studio's origin.</summary>
public sealed class RuntimeCarPreviewSettings : Asset
{
    public Vector3 cameraPosition = new(-0.019689f, 1.0861033f, -7.4707336f), cameraEuler = new(6f, -2f, 0f);
    public bool orthographic;
    public float fieldOfView = 40f, orthographicSize = 1.6f, nearClip = 0.05f, farClip = 100f;
    public Vector3 carPosition, carEuler = new(0f, 216.3f, 0f);
    public Color ambientColor = new(0.32f, 0.34f, 0.4f), showroomAmbientColor = new(0.34f, 0.35f, 0.38f);

    /// <summary>The sky that a car without a set mirrors, and how its shadow falls.</summary>
    public EnvironmentAtmosphereSettings atmosphere;

    /// <summary>The path of a place, which is loaded only once a picture asks for it.</summary>
    public string showroomSet;
    public Vector3 showroomPosition = new(0f, -0.038f, 0f), showroomEuler;
    public string previewLayerName = "CarPreview";

    /// <summary>Beyond this many, pictures that nobody holds are dropped.</summary>
    public int maxCacheEntries = 24;

    public static RuntimeCarPreviewSettings LoadOrDefaults() =>
        Assets.Load<RuntimeCarPreviewSettings>(nameof(RuntimeCarPreviewSettings)) ?? new();
}
