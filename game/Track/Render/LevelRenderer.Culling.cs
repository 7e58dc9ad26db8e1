using Part = Vantor.Track.LevelGame.Part;

namespace Vantor.Track;

// Culling by the baked visibility table, each time the camera enters another cell. It only forces renderers off and on.
public sealed partial class LevelRenderer
{
    /// <summary>What is visible of a group's sectors. Built means the road or a ribbon.</summary>
    [Flags]
    public enum Seen : byte { Road = 1, Built = 2, Ribbons = 4, Walls = 8, All = 15 }

    /// <summary>The kinds of detail that distance has cut from a group.</summary>
    [Flags]
    public enum Cut : byte { None = 0, Rails = 1, Trim = 2, Near = 4, Mid = 8, Roofs = 16 }

    const int NoCell = -1, NoCellYet = -2;

    Seen[] groupSeen = [];

    /// <summary>For each building that moves, the sector that it is in.</summary>
    int?[] instanceSector = [];

    /// <summary>Negative while everything counts as seen.</summary>
    public int CurrentCell { get; private set; } = NoCellYet;

    /// <summary>For tools: a place and a cell to cull from in place of the camera's.</summary>
    public Vector3? EditorEye { get; set; }
    public int? EditorCell { get; set; }

    public void Refresh()
    {
        if (!IsBound) return;
        if (wallDebug != appliedDebug) ApplyMaterials();
        FollowHeadlights();

        var eye = EditorEye ?? (eyeCamera.OrNull() ?? Camera.Main)?.Node.Position;
        int cell = FindCell(eye);
        bool cellChanged = cell != CurrentCell;
        if (cellChanged) EnterCell(cell);
        if (eye is { } place) Forest.Tick(place, cell, cellChanged);
        if (!UpdateDistanceCuts(eye, cellChanged)) return;
        for (int group = 0; group < GroupCount; group++) ShowGroup(group);
    }

    /// <summary>Culls without the slack that keeps detail from flickering at its limit.</summary>
    public void RefreshExact()
    {
        lastDistancePass = null;
        Refresh();
    }

    public int VisibleTargets() =>
        CurrentCell >= 0 ? level.visibility.VisibleCount(CurrentCell) : (level?.sectorCount ?? 0) * LevelVisibility.TargetsPerSector;

    public bool SectorSeen(int sector) =>
        CurrentCell < 0 || (sector < level.sectorCount && level.visibility.SectorSeen(CurrentCell, sector));

    public void RecullBuildings()
    {
        for (int building = 0; building < buildingDraws.Count; building++) CullBuilding(building);
    }

    public void SetInstanceSector(int instance, int sector)
    {
        if (instance < 0 || instance >= buildingDraws.Count) return;
        instanceSector[instance] = sector;
        CullBuilding(instance);
    }

    /// <summary>Culls more renderers, such as those of parked cars, with the building that holds a node.</summary>
    public bool AdoptBuildingDraws(Node part, IReadOnlyCollection<Renderer> extra)
    {
        if (part == null || extra is not { Count: > 0 }) return false;
        int building = buildingRoots.FindIndex(part.IsWithin);
        if (building < 0) return false;
        buildingDraws[building].AddRange(extra);
        CullBuilding(building);
        return true;
    }

    public bool BuildingDrawn(int index) =>
        buildingDraws.ElementAtOrDefault(index)?.Exists(renderer => renderer.IsAlive() && !renderer.ForcedOff) ?? false;

    /// <summary>What must be seen for a part to be drawn, and what cuts it.</summary>
    static (Seen Seen, Cut Cut) PartRules(Part part) => part switch
    {
        Part.Asphalt or Part.Overlays or Part.Retaining or Part.Pads => (Seen.Road, Cut.None),
        Part.Structures or Part.Fences => (Seen.Road, Cut.Rails),
        Part.Trim => (Seen.Road, Cut.Trim),
        Part.Ribbons => (Seen.Ribbons, Cut.None),
        Part.Walls => (Seen.Walls, Cut.None),
        Part.PlacementsNear => (Seen.Built, Cut.Near),
        Part.Placements or Part.Wires => (Seen.Built, Cut.Mid),
        _ => (Seen.Built, Cut.None),
    };

    void ResetCulling()
    {
        (groupSeen, groupCut) = (new Seen[GroupCount], new Cut[GroupCount]);
        (CurrentCell, lastDistancePass) = (NoCellYet, null);
    }

    int FindCell(Vector3? eye)
    {
        if (!cullingEnabled || !level.visibility.IsBaked) return NoCell;
        return EditorCell ?? (eye is { } position ? level.visibility.FindCell(position, CurrentCell) : NoCell);
    }

    void EnterCell(int cell)
    {
        CurrentCell = cell;
        Effects.CellChanged(SunCoverHere);
        FindHiddenLamps();
        foreach (var view in viewDraws) SetDrawn(view.Renderers, ViewSeen(view));
        RecullBuildings();
        sectorViews?.Cull(level.visibility, cell);
        for (int group = 0; group < GroupCount; group++) groupSeen[group] = cell < 0 ? Seen.All : SeenOfGroup(group);
    }

    Seen SeenOfGroup(int group)
    {
        Seen seen = 0;
        for (int sector = group * SectorsPerGroup; sector < Math.Min(level.sectorCount, (group + 1) * SectorsPerGroup); sector++)
        {
            if (Visible(sector, SectorPart.Road)) seen |= Seen.Road | Seen.Built;
            if (Visible(sector, SectorPart.RibbonLeft) || Visible(sector, SectorPart.RibbonRight)) seen |= Seen.Ribbons | Seen.Built;
            if (Visible(sector, SectorPart.WallLeft) || Visible(sector, SectorPart.WallRight)) seen |= Seen.Walls;
        }
        return seen;
    }

    bool Visible(int sector, SectorPart part) => level.visibility.Visible(CurrentCell, sector, part);

    void ShowGroup(int group)
    {
        for (var part = Part.Asphalt; (int)part < GroupParts; part++)
        {
            var (seen, cut) = PartRules(part);
            GroupRenderer(group, part).ForcedOff = (groupSeen[group] & seen) == 0 || (groupCut[group] & cut) != 0;
        }

        // Woods rise far above a road, and so are often seen where neither it nor what it leads through is.
        if ((groupSeen[group] & Seen.Road) != 0 || (groupCut[group] & Cut.Roofs) == 0) GroupRenderer(group, Part.Glow).Materials = glow;
        else
        {
            GroupRenderer(group, Part.Props).ForcedOff = true;
            GroupRenderer(group, Part.Glow).Materials = lampsAlone;
        }
    }

    bool ViewSeen(ViewDraw view)
    {
        for (int step = 0; step < level.sectorCount; step++)
        {
            int sector = Maths.Wrap(view.FirstSector + step, level.sectorCount);
            if (SectorSeen(sector)) return true;
            if (sector == view.LastSector) break;
        }
        return false;
    }

    void CullBuilding(int building) => SetDrawn(buildingDraws[building], BuildingSeen(building));

    bool BuildingSeen(int building)
    {
        if (instanceSector[building] is { } moving) return moving >= 0 && SectorSeen(moving);
        var sectors = level.buildingSectors == null ? [] : level.buildingSectors.Of(building);
        foreach (int sector in sectors)
            if (SectorSeen(sector)) return true;
        return sectors.IsEmpty;
    }

    static void SetDrawn(List<Renderer> renderers, bool drawn)
    {
        foreach (var renderer in renderers) renderer.ForcedOff = !drawn;
    }
}
