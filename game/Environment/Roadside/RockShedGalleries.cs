namespace Vantor.Environment;

/// <summary>A stretch of road under a roof on pillars, in raw metres along the road; its ends may come in either order.</summary>
public sealed class RockShedGallery
{
    public string id;
    public string side = "left";
    public float startDistance, endDistance;
    public int nameplate;
    public float pillarSpacing = 5f;
    public float clearance = 5.4f;
    public int lampEveryBays = 6;
    public float sunAzimuth = 225f, sunElevation = 38f;
}

/// <summary>The rock sheds of a track, for whatever sounds or looks different under them.</summary>
public sealed class RockShedGalleries : Component
{
    [Authored] public RockShedGallery[]? galleries = [];

    public RockShedGallery[] Galleries => galleries ?? [];
}
