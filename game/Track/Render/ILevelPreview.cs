namespace Vantor.Track;

/// <summary>A level that a maker's tool is still working on, which a renderer draws in place of a baked one.</summary>
public interface ILevelPreview
{
    /// <summary>The second material of a view that has no layers.</summary>
    Material ViewMaterial { get; }

    /// <summary>Each sector is drawn by itself, in place of the groups.</summary>
    bool PerSector { get; }

    /// <summary>The renderers of the single sectors, while it is bound.</summary>
    IEnumerable<MeshRenderer> Renderers { get; }

    /// <summary>Those of them that the visibility table knows, in its order.</summary>
    MeshRenderer[] Targets { get; }

    /// <summary>The level with empty group meshes and no materials yet.</summary>
    LevelGame Describe();

    void DescribeBuildings(LevelGame level);
    LevelGameView[] DescribeViews();
    void Bind(Node parent);
    void MergeGroup(LevelGame level, int group);
    void ApplyMaterials(LevelGame level, Material[] wall);
    void Cull(LevelVisibility visibility, int cell);
}
