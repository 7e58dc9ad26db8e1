namespace Vantor.Bakery.Levels;

/// <summary>The materials and sizes of a level's tunnels, bridges and galleries. Lengths are metres, angles degrees.</summary>
public sealed class StructureStyle : Asset
{
    public Material lining, portal, bridge, gallery, tunnelLampBody, tunnelLampLens, galleryLampLens;
    public Material tunnelPool, tunnelGlow, galleryShade, galleryGlow;

    public float wallHeight = 4.5f;              // up to where the arch springs
    public float archRise = 0.55f;               // share of the half span
    public int roofSegments = 8;
    public float shellThickness = 0.5f;

    public float portalDepth = 3f;
    public float portalSideWidth = 5.5f;
    public float portalTopHeight = 1.5f;
    public float portalFoundation = 2.5f;
    public float treesOverBoreSetback;
    public float ringRelief = 0.1f;
    public float stoneWidth = 1.4f;
    public float stoneHeight = 0.65f;
    public float mortarGap = 0.05f;
    public float stoneRelief = 0.065f;

    public float lampSpacing = 33f;
    public Color lampLightColor = new(1f, 0.62f, 0.3f, 1f);
    public float lampLightRange = 30f;
    public float lampLightStrength = 1.7f;
    public float lampHeight = 6.55f;
    public Vector3 lampSize = new(2.4f, 0.12f, 0.35f);    // across, high, along
    public float glowSize = 0.9f;
    public Vector2 poolSize = new(12f, 36f);              // across, along

    public float curbRise = 0.2f;
    public float curbWidth = 0.3f;
    public float fasciaDepth = 0.95f;
    public float slabDepth = 0.8f;
    public float girderWidth = 1.5f;
    public float abutmentThickness = 1.2f;
    public float pierThickness = 1f;

    public float galleryClearance = 5.4f;
    public float pillarSpacing = 5f;
    public int lampEveryBays = 6;
    public float sunAzimuth = 225f;
    public float sunElevation = 38f;

    /// <summary>One material for each submesh of a structure mesh, in submesh order.</summary>
    public Material[] Materials() =>
        [lining, portal, bridge, gallery, tunnelLampBody, tunnelLampLens, galleryLampLens,
            tunnelPool, tunnelGlow, galleryShade, galleryGlow];
}
