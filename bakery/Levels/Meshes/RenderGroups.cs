/*
 * Merges the meshes of a run of neighbouring sectors into one mesh per part, and sorts material
 * lists into the same slots. Both directions rest on the shared route tables: MergeGroup reads
 * them forwards, from source sub-mesh to target, and the Split methods read them backwards, from
 * target to source, so a change to one table moves geometry and materials together. For each part,
 * GroupMerge fixes the number of sub-meshes, adds every sector's sources with their routes, then
 * ends the merge in the vertex format that the part needs.
 */
using Vantor.Track;
using Part = Vantor.Track.LevelGame.Part;

namespace Vantor.Bakery.Levels;

/// <summary>Which sub-meshes of the sectors' meshes, and which materials, go into which part of a render group.</summary>
public static class RenderGroups
{
    /// <summary>
    /// Together these lay out the edge mesh: sub-meshes 0 to 2 are structures, 3 to 7 and 10
    /// retaining, 8 and 9 trim, and fences start at 11. Changing one count shifts the routes built
    /// from it, but the 8 in RouteTrim and FenceFirst are written out and must be moved by hand.
    /// </summary>
    public const int StructureSubs = 3, RetainingSubs = 6, TrimSubs = 2, FenceSubs = 4, FenceFirst = 11, MaxFenceLooks = 64;
    public const int BoreSubs = 3, PropSubs = 4, MaxWaterKinds = 16;

    const int TunnelGlowSubs = LevelRenderer.TunnelGlowSubs;
    const int RoadSubs = 4, MaxRibbonMaterials = 8, MaxFaceSubs = 32;
    /// <summary>
    /// Must stay -1, because RouteRibbon puts the result of Array.IndexOf straight into a route and
    /// relies on a miss meaning the same as this.
    /// </summary>
    const int Drop = -1;

    // Entry i of a route is the sub-mesh of the part that receives sub-mesh i of a source.
    static readonly int[] RouteFirst = [0], RouteSecond = [1];
    static readonly int[] RouteOverlays = Run(1, RoadSubs - 1);
    static readonly int[] RouteStructures = Run(0, StructureSubs);
    /// <summary>
    /// Works out as -1, -1, -1, 0, 1, 2, 3, 4, -1, -1, 5: the two gaps near the end are the
    /// sub-meshes that RouteTrim takes.
    /// </summary>
    static readonly int[] RouteRetaining = [.. Run(StructureSubs, RetainingSubs - 1), Drop, Drop, RetainingSubs - 1];
    /// <summary>
    /// Sub-mesh 1 of the frontage joins edge sub-mesh 10 in target 5. Sub-mesh 2 goes to target 6,
    /// which no edge route reaches, so the retaining part has one sub-mesh more than RetainingSubs.
    /// </summary>
    static readonly int[] RouteFrontageGutter = [Drop, RetainingSubs - 1, RetainingSubs];
    static readonly int[] RouteTrim = Run(8, TrimSubs);
    static readonly int[] RouteFences = Run(FenceFirst, FenceSubs + MaxFenceLooks);
    static readonly int[] RouteBores = Run(0, BoreSubs);
    static readonly int[] RouteProps = Run(BoreSubs, PropSubs);
    static readonly int[] RouteGlow = Run(BoreSubs + PropSubs, TunnelGlowSubs);
    static readonly int[] RouteWater = Run(1, MaxWaterKinds + 1);
    static readonly int[] RouteFaces = Run(0, MaxFaceSubs);

    /// <summary>Merges one group of a build's sectors into its parts, from <paramref name="offset"/> on. Safe on any thread.</summary>
    /// <param name="styled">The road has its four materials; otherwise it is drawn plain, without overlays.</param>
    public static void MergeGroup(LevelBuild build, int group, int sectorsPerGroup, bool styled,
        IReadOnlyList<Material> texturedRibbons, Mesh[] into, int offset)
    {
        // With 4 sectors to a group, group 2 takes sectors 8 to 11; the last group may come out
        // shorter.
        var sectors = build.sectors.Skip(group * sectorsPerGroup).Take(sectorsPerGroup).ToList();
        var merge = new GroupMerge(sectors, [.. texturedRibbons ?? []], build.source, styled);
        // A mesh already in the slot is written again rather than replaced, so whoever holds it
        // sees the new content.
        foreach (var part in Enum.GetValues<Part>())
            merge.Write(part, into[offset + (int)part] ??= new Mesh { Name = LevelRenderer.GroupPartName(group, part) });
    }

    public static void SplitEdgeMaterials(
        IReadOnlyList<Material> all, out Material[] structures, out Material[] retaining, out Material[] trim, out Material[] fences)
    {
        structures = Routed(all, RouteStructures, StructureSubs);
        retaining = Routed(all, RouteRetaining, RetainingSubs);
        trim = Routed(all, RouteTrim, TrimSubs);
        fences = Routed(all, RouteFences, FenceSubsOf(all?.Count ?? 0));
    }

    public static void SplitStructureMaterials(
        IReadOnlyList<Material> all, PlacementStyle lamps, out Material[] bores, out Material[] props, out Material[] glow)
    {
        bores = Routed(all, RouteBores, BoreSubs);
        props = Routed(all, RouteProps, PropSubs);
        bool[] isLamp = PlacementMesher.LampEntries(lamps);
        // Lamp materials follow the tunnel's in palette order, the same order in which Placed
        // numbers the lamps' sub-meshes; the two must agree or lamps swap materials.
        glow = [.. Routed(all, RouteGlow, TunnelGlowSubs), .. (lamps?.palette ?? []).Where((_, entry) => isLamp[entry])];
    }

    /// <summary>A route that takes a run of sub-meshes and drops those before it.</summary>
    static int[] Run(int first, int count) => [.. Enumerable.Repeat(Drop, first), .. Enumerable.Range(0, count)];

    /// <summary>
    /// An edge mesh of 20 sub-meshes gives 9 for fences; one of 11 or fewer still gives 4, and the
    /// upper limit is the 68 that RouteFences can deliver.
    /// </summary>
    static int FenceSubsOf(int edgeSubs) => Math.Clamp(edgeSubs - FenceFirst, FenceSubs, FenceSubs + MaxFenceLooks);

    /// <summary>
    /// Looks a route up backwards: retaining target 5 stands at index 10, so it gets material 10. A
    /// target that the route lacks, a list that is too short and a null list all give null, so the
    /// result has count entries whatever comes in.
    /// </summary>
    static Material[] Routed(IReadOnlyList<Material> all, int[] route, int count) =>
        [.. Enumerable.Range(0, count).Select(target => all?.ElementAtOrDefault(Array.IndexOf(route, target)))];

    sealed class GroupMerge(List<SectorBuild> sectors, Material[] ribbonMaterials, LevelData level, bool styled)
    {
        const Channels Mapped = Channels.Normal | Channels.Uv0 | Channels.Uv1;

        readonly PlacementStyle placements = level?.placementStyle;
        readonly Material[] edgeMaterials = level?.edgeStyle?.Materials();
        readonly bool[] isLamp = PlacementMesher.LampEntries(level?.placementStyle);
        readonly int wireSubs = level?.placementStyle?.WireSubCount ?? 0;

        public void Write(Part part, Mesh target)
        {
            // The count has to be settled before anything is added, which is why SubMeshCount
            // looks through all sectors of the group first.
            MeshMerge.Begin(SubMeshCount(part));
            foreach (var sector in sectors) AddSector(part, sector);
            if (part == Part.Retaining) sectors.ForEach(sector => MeshMerge.Add(sector.frontage, RouteFrontageGutter));

            if (part is Part.Structures or Part.Faces) MeshMerge.EndPacked(target, withColor: false);
            else if (part is Part.Fences or Part.Props or Part.PlacementsNear or Part.Placements)
                MeshMerge.EndPacked(target, withColor: true);
            else if (part is Part.Ground or Part.Pads) MeshMerge.EndPackedShade(target);
            else MeshMerge.End(target, ChannelsOf(part));

            // A flare is a point that the shader spreads; without room for it, it would go out as its lamp leaves the picture.
            if (part == Part.Glow) target.Bounds = target.Bounds.Grown(WidestFlare / 2f);
        }

        /// <summary>
        /// Zero without a catalogue or without kinds, which leaves the bounds as they were.
        /// </summary>
        float WidestFlare => (placements?.catalog?.kinds ?? []).Select(kind => kind.lamp.flareSize).DefaultIfEmpty().Max();

        int SubMeshCount(Part part) => part switch
        {
            Part.Overlays => RoadSubs - 1,
            Part.Ribbons => ribbonMaterials.Length + 1,
            Part.Structures => StructureSubs,
            Part.Retaining => RetainingSubs + 1,
            Part.Trim => TrimSubs,
            Part.Fences => FenceSubsOf(MostSubMeshes(sector => sector.edges)),
            Part.Bores => BoreSubs,
            Part.Props => PropSubs,
            Part.Glow => TunnelGlowSubs + isLamp.Count(lamp => lamp),
            Part.Ground => 2,
            Part.Water => Math.Clamp(MostSubMeshes(sector => sector.ground) - 1, 1, MaxWaterKinds + 1),
            Part.PlacementsNear or Part.Placements => isLamp.Length + 1,
            Part.Wires => Math.Max(1, wireSubs),
            Part.Faces => Math.Max(1, MostSubMeshes(sector => sector.faces)),
            _ => 1,
        };

        /// <summary>
        /// Asked only for parts that Write does not end in a packed format; of those, walls fall
        /// through to the last case.
        /// </summary>
        Channels ChannelsOf(Part part) => part switch
        {
            Part.Asphalt => styled ? Mapped | Channels.Uv3 : Channels.Normal | Channels.Color,
            Part.Overlays or Part.Retaining => Mapped | Channels.Uv2 | Channels.Uv3,
            Part.Ribbons => Channels.Normal | Channels.Color | Channels.Uv0,
            Part.Trim => Channels.Normal | Channels.Uv1 | Channels.Uv3,
            Part.Bores or Part.Water => Mapped,
            Part.Glow => Channels.Color | Channels.Uv0 | Channels.Uv1,
            Part.Wires => Channels.Normal | Channels.Uv0,
            _ => Channels.None,
        };

        void AddSector(Part part, SectorBuild sector)
        {
            foreach (var (source, route) in SourcesOf(part, sector)) MeshMerge.Add(source, route);
        }

        (Mesh Source, int[] Route)[] SourcesOf(Part part, SectorBuild sector) => part switch
        {
            Part.Asphalt => [(MeshOf(sector, SectorPart.Road), RouteFirst)],
            Part.Overlays =>
                styled && MeshOf(sector, SectorPart.Road) is { SubMeshes.Length: RoadSubs } road ? [(road, RouteOverlays)] : [],
            Part.Ribbons =>
            [
                (MeshOf(sector, SectorPart.RibbonLeft), RouteRibbon(sector.Ribbon(-1))),
                (MeshOf(sector, SectorPart.RibbonRight), RouteRibbon(sector.Ribbon(1))),
            ],
            Part.Walls => [(MeshOf(sector, SectorPart.WallLeft), RouteFirst), (MeshOf(sector, SectorPart.WallRight), RouteFirst)],
            Part.Structures => [(sector.edges, Drawn(RouteStructures))],
            Part.Retaining => [(sector.edges, RouteRetaining)],
            Part.Trim => [(sector.edges, RouteTrim)],
            Part.Fences => [(sector.edges, RouteFences)],
            Part.Bores => [(sector.structures, RouteBores)],
            Part.Props => [(sector.structures, RouteProps)],
            Part.Glow => [(sector.structures, RouteGlow), Placed(part, sector)],
            Part.Ground => [(sector.ground, RouteFirst), (sector.paint, RouteSecond)],
            Part.Water => [(sector.ground, RouteWater), (sector.openWater, RouteWater)],
            Part.Pads => [(sector.frontage, RouteFirst)],
            Part.Faces => [(sector.faces, RouteFaces)],
            _ => [Placed(part, sector)],
        };

        /// <summary>What the edge style leaves without a material, such as the feet of posts, would only take up memory.</summary>
        int[] Drawn(int[] route) => edgeMaterials == null ? route : [.. route.Select((to, sub) => edgeMaterials[sub] == null ? Drop : to)];

        /// <summary>A ribbon that is not baked goes to the last sub-mesh, which has no texture.</summary>
        int[] RouteRibbon(RibbonBake bake)
        {
            // The last sub-mesh also takes every ribbon when the group has no ribbon materials,
            // since its number is then 0.
            if (bake is not { baked: true } || ribbonMaterials.Length == 0) return [ribbonMaterials.Length];
            if (bake.materials is not { Length: > 0 }) return RouteFirst;
            // With group materials M and N, a bake that uses N and then X gives 1, -1: the
            // sub-mesh in X is dropped because the group has no place for it.
            return [.. bake.materials.Take(MaxRibbonMaterials).Select(material => Array.IndexOf(ribbonMaterials, material))];
        }

        (Mesh Source, int[] Route) Placed(Part part, SectorBuild sector)
        {
            // Everything starts out dropped, so each part picks up only the entries that it names
            // below.
            int[] route = [.. Enumerable.Repeat(Drop, PlacementMesher.SubCount(placements))];

            // A mesh of more sub-meshes than the style has was built for another palette; merged, it would wear the wrong materials.
            if (sector.placements == null || sector.placements.SubMeshes.Length > route.Length || placements == null) return (null, route);
            if (part == Part.Wires) return (sector.placements, Run(0, wireSubs));
            // The glow goes behind all palette entries, into the extra sub-mesh that SubMeshCount
            // allows for. The far placements have that sub-mesh too, but nothing is routed to it.
            if (part == Part.PlacementsNear) route[PlacementMesher.GlowSubmesh(wireSubs)] = isLamp.Length;
            for (int entry = 0, lamp = TunnelGlowSubs; entry < isLamp.Length; entry++)
            {
                // Lamps go only to the glow part and other entries only to the two placement
                // parts. With lamps at entries 1 and 3 of four, glow gets them at TunnelGlowSubs
                // and the number after it, while entries 0 and 2 keep their own numbers, so that
                // the palette index still finds the material.
                if (isLamp[entry] != (part == Part.Glow)) continue;
                route[PlacementMesher.Submesh(wireSubs, entry, mid: part == Part.Placements)] = isLamp[entry] ? lamp++ : entry;
            }
            return (sector.placements, route);
        }

        static Mesh MeshOf(SectorBuild sector, SectorPart part) => sector.parts[(int)part];

        /// <summary>
        /// Meshes that are absent are passed over; with none at all the maximum is null and the
        /// result 0, which the callers raise to their own minimum.
        /// </summary>
        int MostSubMeshes(Func<SectorBuild, Mesh> meshOf) => sectors.Max(sector => meshOf(sector)?.SubMeshes.Length) ?? 0;
    }
}
