/*
 * Works out buffer sizes for the tree and cover windows before they stream. Measure sums, for each
 * eye position along and across the road, what the sectors in range need in each buffer, keeps the
 * largest sums and rounds them up. The needs come from the same static Needs methods that the
 * windows use when they load a sector, so sizes and writes agree. The windows ask FitsTrees or
 * FitsCover before they use a result; an empty one fails there, and they start from their default
 * sizes.
 */
using Vantor.Track;

namespace Vantor.Environment;

/// <summary>How large the windows' buffers must be so that none grows in a race, found by replaying their rule along the road.</summary>
public sealed class FoliageCapacity
{
    public const int TreeBudgetBytes = 16 << 20, Round = 1024;

    /// <summary>The eye's offsets across the road, in metres.</summary>
    public static readonly float[] Across = [0f, -8f, 8f, -16f, 16f];

    /// <summary>Where the eye may be, and which sectors it may see from there.</summary>
    sealed class Eyes(Vector3[] samples, Vector3[]? right, bool[][]? seen)
    {
        /// <summary>Slack for the places between two samples.</summary>
        public readonly float between = Between(samples.Zip(samples.Skip(1), Vector3.Distance).DefaultIfEmpty().Max());

        public int Count => samples.Length;
        /// <summary>
        /// Unless there is a right vector for each sample, only the samples themselves are tried,
        /// so At does not read a missing array.
        /// </summary>
        public int AcrossCount => right?.Length == samples.Length ? Across.Length : 1;

        public Vector3 At(int sample, int across) => across == 0 ? samples[sample] : samples[sample] + right![sample] * Across[across];

        /// <summary>
        /// Without visibility data a sector counts as seen, which can only make the sizes larger.
        /// </summary>
        public bool Sees(int sample, int sector) => seen?[sample][sector] ?? true;
    }

    public BufferSize[] trees = [], coverNear = [], coverFar = [];

    /// <summary>The most that one sector writes into one buffer.</summary>
    public int treeSectorVertices, treeSectorIndices, coverSectorVertices, coverSectorIndices;

    /// <summary>The eye at which the trees need the most vertices, and how many.</summary>
    public int worstSample, peakTreeVertices;
    public float worstAcross;

    public long TreeBytes => Bytes(trees, TreeWindow.VertexBytes);
    public long CoverBytes => Bytes([.. coverNear, .. coverFar], CoverWindow.VertexBytes);
    public bool OverTreeBudget => TreeBytes > TreeBudgetBytes;

    public bool FitsTrees(int groups) => groups > 0 && trees.Length == groups;

    public bool FitsCover(bool far, int sets) => sets > 0 && (far ? coverFar : coverNear).Length == sets;

    public static long Bytes(BufferSize[] sizes, int stride) => sizes?.Sum(size => size.Bytes(stride)) ?? 0;

    /// <summary>
    /// Half a step plus 3 m, but at least 5 m: samples 10 m apart give 8, samples 2 m apart give 5.
    /// </summary>
    public static float Between(float sampleStep) => Math.Max(5f, sampleStep / 2f + 3f);

    /// <summary>An eighth more, in whole rounds.</summary>
    public static int Up(int count) => Math.Max(1, (count + count / 8 + Round - 1) / Round) * Round;

    public static FoliageCapacity Measure(FoliageBuild build, TreeField.Variant[] treeModels, GroundPlantField.Variant[] coverModels,
        Vector3[] samples, Vector3[]? right = null, LevelVisibility? visibility = null)
    {
        var capacity = new FoliageCapacity();
        // The empty result has arrays of length 0, which both Fits methods reject.
        if (build?.style is not { } style || treeModels == null) return capacity;
        var eyes = new Eyes(samples, right, SeenNear(visibility, samples, build.sectors.Length));

        var needs = NeedsOf(build.sectors, style.bark.Length,
            (sector, into) => FoliageWindow.Needs(sector, treeModels, style.SetStyles(), into));
        // FoliageWindow writes its two index regions in turn through one array, so a sector's
        // index maximum is the larger region, not the sum of both.
        var most = MostOf(needs);
        (capacity.treeSectorVertices, capacity.treeSectorIndices) = (most.vertices, Math.Max(most.a, most.b));
        var largest = Largest(needs, style.bark.Length, build.bounds, FoliageWindow.ReachOf(style), eyes, out var worst);
        // Up turns 8192 into 9216 and 0 into 1024, so a group without trees still gets a size
        // above zero.
        capacity.trees = Array.ConvertAll(largest, size => new BufferSize(Up(size.vertices), Up(size.a), Up(size.b)));
        (capacity.worstSample, capacity.worstAcross, capacity.peakTreeVertices) = worst;
        if (coverModels == null) return capacity;

        capacity.coverNear = capacity.CoverTier(build, coverModels, far: false, style.coverNear.Length, eyes);
        capacity.coverFar = capacity.CoverTier(build, coverModels, far: true, style.coverFar.Length, eyes);
        return capacity;
    }

    /// <summary>For each sample the sectors seen from its cell or one next to it.</summary>
    static bool[][]? SeenNear(LevelVisibility? visibility, Vector3[] samples, int sectorCount)
    {
        // A table with too few targets for these sectors is not read at all; null makes every
        // sector count as seen.
        if (visibility is not { IsBaked: true } || visibility.targetCount < LevelVisibility.TargetsPerSector * sectorCount) return null;
        int cell = -1;
        return Array.ConvertAll(samples, sample =>
        {
            // Each search is given the cell found for the sample before it, so the samples are
            // visited in order.
            cell = visibility.FindCell(sample, cell);
            // On a loop the neighbours wrap round the ends. On an open road cell 0 gives 0, 0 and
            // 1; the duplicate does not alter the result of Any.
            int[] cells = [.. Enumerable.Range(cell - 1, 3)
                .Select(near => visibility.loop ? Maths.Wrap(near, visibility.cellCount) : Math.Clamp(near, 0, visibility.cellCount - 1))];
            return Enumerable.Range(0, sectorCount).Select(sector => cells.Any(near => visibility.SectorSeen(near, sector))).ToArray();
        });
    }

    static BufferSize[][] NeedsOf<T>(T[][] sectors, int buffers, Action<T[], BufferSize[]> measure) => Array.ConvertAll(sectors, sector =>
    {
        var needs = new BufferSize[buffers];
        measure(sector ?? [], needs);
        return needs;
    });

    /// <summary>
    /// Vertices and indices are maximised separately, so the result may combine different sectors
    /// and buffers.
    /// </summary>
    static BufferSize MostOf(BufferSize[][] needs) => needs.SelectMany(sector => sector).Aggregate(default(BufferSize), BufferSize.Max);

    static BufferSize[] Largest(
        BufferSize[][] needs, int buffers, Bounds[] boxes, float reach, Eyes eyes, out (int Sample, float Across, int Vertices) worst)
    {
        BufferSize[] largest = new BufferSize[buffers], running = new BufferSize[buffers];
        // A loaded sector stays until it is beyond reach + LeavePad, so that radius counts, not
        // the smaller one for entering. With a reach of 60 and 5 m between samples it is 60 + 8 +
        // 5 = 73 m, or 5329 squared.
        float within = Maths.Square(reach + SectorWindow.LeavePad + eyes.between);
        worst = default;
        for (int eye = 0; eye < eyes.Count * eyes.AcrossCount; eye++)
        {
            // With 5 offsets, eye 13 is sample 2 at offset 3, which is -16 m.
            var (sample, across) = Math.DivRem(eye, eyes.AcrossCount);
            Array.Clear(running);
            for (int sector = 0; sector < needs.Length; sector++)
            {
                if (!eyes.Sees(sample, sector) || boxes[sector].SqrDistance(eyes.At(sample, across)) > within) continue;
                for (int i = 0; i < buffers; i++) running[i] += needs[sector][i];
            }
            // Buffers peak at different eyes, so each keeps its own maximum, while worst below
            // follows the sum over all buffers.
            for (int i = 0; i < buffers; i++) largest[i] = BufferSize.Max(largest[i], running[i]);
            int vertices = running.Sum(size => size.vertices);
            if (vertices > worst.Vertices) worst = (sample, Across[across], vertices);
        }
        return largest;
    }

    BufferSize[] CoverTier(FoliageBuild build, GroundPlantField.Variant[] models, bool far, int sets, Eyes eyes)
    {
        var needs = NeedsOf(build.cover, sets, (sector, into) => CoverWindow.Needs(sector, models, far, into));
        // Near and far fills share one scratch buffer, so the sector maxima are raised by both
        // tiers and not overwritten by the second.
        var most = MostOf(needs);
        (coverSectorVertices, coverSectorIndices) = (Math.Max(coverSectorVertices, most.vertices), Math.Max(coverSectorIndices, most.a));
        var largest = Largest(needs, sets, build.coverBounds, CoverWindow.ReachOf(build.style, far), eyes, out _);
        // Region B stays at 0 because cover writes only region A; Up would make 1024 of it.
        return Array.ConvertAll(largest, size => new BufferSize(Up(size.vertices), Up(size.a)));
    }
}
