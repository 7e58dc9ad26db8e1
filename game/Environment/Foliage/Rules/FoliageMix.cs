namespace Vantor.Environment;

public enum FoliageKind { Tree, Cluster, Overhang, BigBush }

public enum CoverKind { Tuft, Clump, GroundPlant, Shrub, Leaf }

/// <summary>One kind of forest: what grows in it and how thickly. Lengths are metres; an edge is a distance from the asphalt.</summary>
public sealed class FoliageMix : Asset
{
    public const float DefaultLightFrom = 8f;

    public class Plant
    {
        /// <summary>The name of a plant of the level's palette.</summary>
        public string prefab = "";
        public float weight = 1f;
        public Vector2 scaleRange = new(0.8f, 1.2f);
        public bool noGiant;
    }

    public sealed class CoverPlant : Plant
    {
        public CoverKind kind;
    }

    /// <summary>Large trees close to the road whose crowns reach over it.</summary>
    public sealed class OverhangRule : Plant
    {
        public float spacing = 40f, chance = 0.5f;
        public Vector2 trunkFromEdge = new(2f, 3.5f);

        /// <summary>The least height of the crown's middle above the road, and how far the crown must reach over the edge.</summary>
        public float clearance = 7f, minInvasion = 1f;
        public float yawJitter = 180f;
    }

    public sealed class BushRule
    {
        public float spacing = 4f, density = 0.4f, minEdge = 2.5f, maxEdge = 16f;
    }

    public sealed class LeafRule
    {
        public static readonly Vector4 OldShares = new(0.46f, 0.3f, 0.18f, 0.06f);

        public CoverRule strip = new(0.6f, 0f, -1.6f, 0.5f, 0f);
        public float roadDensity, shedReach;
        public Vector4 classShares = OldShares;
    }

    public Plant[] trees = [], clusters = [], bigBushes = [];
    public OverhangRule[] overhangs = [];

    /// <summary>Single trees stand from the least edge to the band's end; from the light edge on they darken.</summary>
    public float spacing = 6f, density = 0.5f, minEdge = 2.5f, band = 16f, lightFrom = DefaultLightFrom;

    /// <summary>Clusters clothe the mountainside from one edge to the far one, ever thinner down to the far density.</summary>
    public float clusterFrom = 16f, clusterShare = 1f, silhouetteFrom, farTo, farDensity = 0.5f, farBehind = 3f;
    public BushRule bushes = new();

    /// <summary>The size of a grove, and the share of its trees that are of the grove's own kind.</summary>
    public float patchSize = 45f, patchFollow = 0.7f;
    public int seed = 1;
    public GiantRule giant = new();
    public RibbonStyle ribbon;

    public CoverRule tufts = new(0.9f, 0.8f, 0.6f, 5f, 2f), clumps = new(2.2f, 0.5f, 1.5f, 5f, 2f);
    public CoverRule groundPlants = new(2.5f, 0.4f, 1f, 5f, 2f), shrubs = new(5f, 0.3f, 2f, 12f, 3f);
    public CoverPlant[] cover = [];
    public CoverBand[] bands = [];
    public LeafRule leaves = new();

    /// <summary>Read from a level's default mix only.</summary>
    public MountainRule mountain = new();

    public GiantStands Giants =>
        new(giant.scale, giant.patchSize, giant.threshold, giant.softness, giant.minEdge, Math.Max(1f, giant.ramp), giant.bandScale,
            seed + 6151);

    public CoverRule Rule(CoverKind kind) => kind switch
    {
        CoverKind.Tuft => tufts,
        CoverKind.Clump => clumps,
        CoverKind.GroundPlant => groundPlants,
        CoverKind.Leaf => leaves.strip,
        _ => shrubs,
    };

    public Plant[] Plants(FoliageKind kind) =>
        kind switch { FoliageKind.Tree => trees, FoliageKind.Cluster => clusters, FoliageKind.BigBush => bigBushes, _ => null } ?? [];
}
