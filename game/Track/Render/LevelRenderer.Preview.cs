using Part = Vantor.Track.LevelGame.Part;

namespace Vantor.Track;

// For an editing tool: drawing a level straight from its build, before any game asset has been written.
public sealed partial class LevelRenderer
{
    /// <summary>Draws the game asset although a build is attached.</summary>
    [Authored] public bool previewShippedGroups;

    /// <summary>The build that is bound, if any.</summary>
    [AllowNull] ILevelPreview sectorViews;

    /// <summary>The build to draw from the next <see cref="Rebind"/> on; none in the game.</summary>
    public ILevelPreview EditorBuild { get; set; }

    public bool GameMode => sectorViews == null;

    /// <summary>Each sector is drawn by itself, in place of the groups.</summary>
    public bool PerSector => !GameMode && sectorViews.PerSector;

    public int TargetCount => sectorViews?.Targets.Length ?? 0;

    bool PreviewsBuild => EditorBuild != null && !previewShippedGroups;

    public MeshRenderer Target(int index) => sectorViews.Targets[index];

    /// <summary>Merges again the groups that hold these sectors, or all.</summary>
    public void RebuildGroups(IEnumerable<int>? sectors)
    {
        if (GameMode) return;
        var groups = sectors?.Select(sector => sector / SectorsPerGroup).Distinct() ?? Enumerable.Range(0, GroupCount);
        foreach (int group in groups.Where(group => group >= 0 && group < GroupCount))
            sectorViews.MergeGroup(level, group);
        lastDistancePass = null;
    }

    public void RespawnBuildings()
    {
        if (GameMode) return;
        sectorViews.DescribeBuildings(level);
        SpawnBuildings(Renewed(ref buildingsRoot));
        ApplyLights();
        RecullBuildings();
    }

    public void RebindViews()
    {
        if (GameMode) return;
        level.views = sectorViews.DescribeViews();
        viewDraws.Clear();
        SpawnViews(Renewed(ref viewsRoot));
        CurrentCell = NoCellYet;
    }

    Node Renewed(ref Node parent)
    {
        parent.DestroyNow();
        return parent = new Node(parent.Name, root);
    }

    void BindPreview()
    {
        sectorViews = EditorBuild;
        sectorViews.Bind(new Node("Sectors (debug views)", root));
        RebuildGroups(null);
    }

    void UnbindPreview()
    {
        if (!GameMode) Array.ForEach(level.groupMeshes, mesh => mesh.Destroy());
        sectorViews = null;
    }

    void ApplyPreviewMaterials()
    {
        sectorViews.ApplyMaterials(level, MaterialsOf(Part.Walls));
        foreach (var renderer in sectorViews.Renderers) renderer.Enabled = PerSector;
        foreach (var renderer in groupRenderers) renderer.Enabled = !PerSector;
    }
}
