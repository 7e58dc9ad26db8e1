namespace Vantor.Environment;

/// <summary>How a lamp that stands as a template of its own is built, and how far it is seen. Metres and degrees.</summary>
public sealed class StreetLightGenerationSettings : Asset
{
    // How far away it is drawn, and how far its light reaches cars.
    public float visualMaxDistance = 170f, realtimeLightMaxDistance = 120f, realtimeLightFadeDuration = 0.5f;

    // The pole, the arm over the road and the housing at its end.
    public int poleSides = 8, armSides = 6;
    public float poleBottomRadius = 0.12f, poleTopRadius = 0.07f, poleHeight = 7f;
    public float armRadius = 0.05f, armLength = 1.8f, armUpAngle = 20f;
    public float housingWidth = 0.5f, housingDepth = 0.3f, housingHeight = 0.12f, housingDownTilt = 20f, lensMargin = 0.04f;

    public Material bodyMaterial, emissiveMaterial, glowMaterial, roadPoolMaterial;
    public Color bodyColor = new(0.35f, 0.38f, 0.42f), emissiveColor = new(1f, 0.82f, 0.44f);

    public float lightIntensity = 500f, lightRange = 25f;
    public int lightCullingMask = StreetLightLayers.CarOnlyMask;
    public float glowSize = 1.2f;
    public float poolWidth = 6f, poolLength = 6f, poolHeightAboveGround = 0.05f;

    /// <summary>How far past the lamp's head its pool lies.</summary>
    public float poolReach = 1.5f;
}
