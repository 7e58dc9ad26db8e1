/*
 * Holds the planting settings of a landscape and answers a few questions about them. The giant
 * methods all go through Giants, which packs the current fields into a GiantStands on every call,
 * so edited settings take hold at once. PickStructural turns a random draw into one of the main
 * trees. ContentHash folds settings into one number through local functions that share its hash
 * variable, so the order of its calls is part of the result.
 */
namespace Vantor.Environment;

/// <summary>How a landscape is planted: which plants, how thickly, and how far from the asphalt. Metres.</summary>
public sealed class VegetationProfile : Asset
{
    public struct Plant
    {
        public Template template;
        public float weight;
        public Vector2 scaleRange;
        public bool noGiant;

        /// <summary>
        /// Plants that fail this are left out of both StructuralCount and PickStructural, so the
        /// two number the main trees alike.
        /// </summary>
        public readonly bool Counts => template != null && weight > 0f;
    }

    public struct OverhangRule
    {
        public Plant plant;
        public float spacing, chance;
        public Vector2 trunkOffset;
        public float clearance, minInvasion, yawJitter;
    }

    public Plant[] structural = [];
    public OverhangRule[] overhangs = [];
    public Plant[] clusters = [];
    public float clusterFrom, clusterDensity = 0.5f;
    public Plant[] bigBushes = [];
    public float bigBushSpacing = 5f, bigBushDensity = 0.8f, bigBushMinEdge = 2f, bigBushMaxEdge = 16f;
    public string densityFamily;
    public ForestBandStyle forestBands;

    public Plant[] groundPlants = [];
    public float groundPlantSpacing = 2.5f, groundPlantDensity = 0.6f, groundPlantMaxEdge = 12f, groundPlantDrawDistance = 28f;
    public Plant[] bushes = [];
    public float bushSpacing = 6f, bushDensity = 0.35f, bushMinEdge = 2f, bushMaxEdge = 20f, bushDrawDistance = 45f;
    public Plant[] grassTufts = [];
    public float grassSpacing = 0.9f, grassDensity = 0.8f, grassMaxEdge = 14f, vergeDensity = 1f, vergeScale = 1f;
    public Material vergeTuftMaterial;
    public Plant[] clumps = [];
    public float grassClumpScale = 0.55f, clumpSpacing = 2.2f, clumpDensity = 0.9f, clumpFarDensity = 0.45f, clumpFarScale = 1.6f;
    public float clumpMaxEdge = 60f, clumpNearDistance = 28f, clumpDrawDistance = 80f, grassFarDensity = 0.2f;
    public float groundCoverReach, groundCoverFade = 2f, groundCoverEdgeDensity = 0.35f, groundCoverEdgeScale = 0.7f;
    public string groundStyle, leafLitterStyle;
    public float patchSize, patchFollow = 0.85f, patchDensityVariation = 0.5f;

    /// <summary>
    /// Left at zero there are no giants, since the larger value must be above 1.
    /// </summary>
    public Vector2 giantScale;
    public float giantPatchSize = 150f, giantThreshold = 0.62f, giantSoftness = 0.1f, giantMinEdge = 12f, giantRamp = 14f, giantBandScale;

    public float spacing = 9f, density = 0.25f;
    public Vector2 scaleRange = new(0.85f, 1.18f);
    public float tiltJitter;
    public Color tintMin = Color.White, tintMax = Color.White;
    public int seed;
    public float detailBand;
    public int impostorViews = 4, impostorHullVertices = 10;

    /// <summary>
    /// The seed offset is the one that FoliageMix uses, so the same seed and giant settings put the
    /// patches in the same places.
    /// </summary>
    public GiantStands Giants =>
        new(giantScale, giantPatchSize, giantThreshold, giantSoftness, giantMinEdge, giantRamp, giantBandScale, seed + 6151);

    public bool HasGiants => giantScale.Y > 1f;

    /// <summary>
    /// Leaves the distance from the road out of account, unlike the two scales below.
    /// </summary>
    public float GiantStrength(float x, float z) => Giants.Strength(x, z);

    /// <summary>
    /// Gives 1 where there are no giants. With scales of 2 to 3, a spot's own hash picks a size in
    /// that range, and the strength blends towards it from 1: a pick of 2 at half strength gives
    /// 1.5.
    /// </summary>
    public float GiantTreeScale(float x, float z, float edge) => Giants.TreeScale(x, z, edge);

    /// <summary>
    /// Has no variation from spot to spot beyond the strength. With giantBandScale at 0 it aims for
    /// the middle of the giant scales, so 2 to 3 gives 2.5 at full strength and 1.75 at half.
    /// </summary>
    public float GiantBandScale(float x, float z, float edge) => Giants.BandScale(x, z, edge);

    public int StructuralCount() => structural.Count(plant => plant.Counts);

    /// <summary>The place, among the main trees that count, of the one that a draw from 0 to 1 chooses by weight.</summary>
    public int PickStructural(double roll)
    {
        // The result is an index into this filtered array, not into structural. With weights 1, 0
        // and 3, index 1 means the third plant.
        Plant[] counted = Array.FindAll(structural, plant => plant.Counts);
        double left = roll * counted.Sum(plant => (double)plant.weight);
        // The test itself uses up the remainder, so it relies on the search going in order and
        // stopping at the first hit. With weights 1 and 3, a roll of 0.5 leaves 2, then 1, then
        // -2, and picks index 1.
        int picked = Array.FindIndex(counted, plant => (left -= plant.weight) < 0.0);
        // A roll of 1 leaves nothing below zero and takes the last plant. With no plants the
        // result is 0, so check StructuralCount before using it as an index.
        return picked >= 0 ? picked : Math.Max(0, counted.Length - 1);
    }

    /// <summary>Changes with everything that moves a plant.</summary>
    public int ContentHash()
    {
        int hash = 17;
        AddPlants(structural);
        foreach (var rule in overhangs)
        {
            AddId(rule.plant.template);
            AddPair(rule.plant.scaleRange);
            Add(rule.spacing, rule.chance);
            AddPair(rule.trunkOffset);
            Add(rule.clearance, rule.minInvasion, rule.yawJitter);
        }
        AddPlants(clusters);
        AddPlants(bigBushes);
        Add(bigBushSpacing, bigBushDensity, bigBushMinEdge, bigBushMaxEdge, clusterFrom, clusterDensity, spacing, density);
        AddPair(scaleRange);
        Add(tiltJitter, patchSize, patchFollow, patchDensityVariation);
        AddInt(seed);
        Add(detailBand);
        AddId(forestBands);
        AddPlants(groundPlants);
        Add(vergeDensity, vergeScale);
        // A missing material adds no step at all, whereas AddId with null would still multiply the
        // hash.
        if (vergeTuftMaterial != null) AddId(vergeTuftMaterial);
        // Settings of a feature that is switched off are left out, so editing them does not change
        // the hash. The giants below follow the same rule.
        if (groundCoverReach > 0f) Add(groundCoverReach, groundCoverFade, groundCoverEdgeDensity, groundCoverEdgeScale);
        if (HasGiants)
        {
            AddPair(giantScale);
            Add(giantPatchSize, giantThreshold, giantSoftness, giantMinEdge, giantRamp, giantBandScale);
        }
        Add(groundPlantSpacing, groundPlantDensity, groundPlantMaxEdge, groundPlantDrawDistance);
        AddColour(tintMin);
        AddColour(tintMax);
        AddInt(impostorViews);
        AddInt(impostorHullVertices);
        return hash;

        // Overflow is meant to wrap, even in a build that checks arithmetic.
        void AddInt(int value) => hash = unchecked(hash * 31 + value);

        // Only the id goes in; what the asset holds is not read here.
        void AddId(Asset asset) => AddInt(asset?.Id ?? 0);

        void Add(params ReadOnlySpan<float> values)
        {
            // The exact bits count, so even the smallest change of a value shows, unlike the
            // rounding in MaterialHash.
            foreach (float value in values) AddInt(Bits(value));
        }

        // The shift comes before the exclusive or. Without it two equal values would cancel to 0,
        // and a swapped pair would look the same.
        void AddPair(Vector2 pair) => AddInt(Bits(pair.X) ^ Bits(pair.Y) << 2);

        // The channels are shifted by different amounts for the same reason, and alpha counts too.
        void AddColour(Color colour) =>
            AddInt(Bits(colour.R) ^ Bits(colour.G) << 2 ^ Bits(colour.B) >> 2 ^ Bits(colour.A) >> 1);

        void AddPlants(Plant[] plants)
        {
            foreach (var plant in plants)
            {
                AddId(plant.template);
                Add(plant.weight);
                AddPair(plant.scaleRange);
            }
        }
    }

    /// <summary>Both zeros count as one, and so do all that are not numbers.</summary>
    static int Bits(float value) => value == 0f ? 0 : float.IsNaN(value) ? 0x7F800000 : BitConverter.SingleToInt32Bits(value);
}
