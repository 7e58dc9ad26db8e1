using Vantor.Car.Look;
using Vantor.Race;
using static Vantor.UI.Race.TrackPreviewMeshBuilder;

namespace Vantor.UI.Race;

/// <summary>The model of a road with a run's line on it. Its coordinates have the middle of the model for their origin.</summary>
public sealed class RunMap
{
    const int OutlinePoints = 160;

    static readonly ShaderId HalfWidthId = "_HalfWidth", MarkerSizeId = "_MarkerSize";
    static readonly ShaderId FocusStartId = "_FocusStart", FocusEndId = "_FocusEnd";

    /// <summary>Dark, for the line to shine on.</summary>
    static readonly Color RoadColor = Color.Parse("#38587A");

    readonly RunAnalysisData run;
    readonly PreviewSpace space;
    readonly MeshRenderer model, line;
    readonly Vector3 centre;

    RunMap(RunAnalysisData shown, PreviewSpace shownIn, Mesh road, Material material, Node pivot)
    {
        run = shown;
        space = shownIn;
        centre = road.Bounds.Center;
        Root = new Node("RunMap", pivot);
        material.Properties.Set("_TopColor", RoadColor);
        model = new Node("Model", Root) { LocalPosition = -centre }.Add(new MeshRenderer { Mesh = road, Material = material });
        line = new Node("Line", model.Node).Add(new MeshRenderer
        {
            Mesh = RunLineMeshBuilder.Build(run, space, RunLens.Rating),
            Material = RunLineMeshBuilder.CreateLineMaterial(),
        });
        Root.SetLayerOfTree(pivot.Layer);

        int step = Math.Max(run.Centerline.Count / OutlinePoints, 1);
        Outline = [.. run.Centerline.Where((_, i) => i % step == 0).Append(run.Centerline[^1])
            .Select(point => space.ToPreview(point) - centre)
            .SelectMany(top => (Vector3[])[top, top.WithY((top.Y - centre.Y) / 2f)])];
    }

    public Node Root { get; }

    /// <summary>Points on the road and half way down its walls: what must fit into the picture.</summary>
    public Vector3[] Outline { get; }

    public int SampleCount => run.Samples.Count;

    public static RunMap? Create(RunAnalysisData run, Node? pivot)
    {
        if (pivot == null || !PreviewSpace.TryCreate(run?.Centerline, DefaultSkirtDepth, 1f, out PreviewSpace space)) return null;
        return Build(run!.Centerline) is { } road && CreateFadeMaterial() is { } material ? new(run, space, road, material, pivot) : null;
    }

    public Vector3 SamplePoint(int sample) =>
        RunLineMeshBuilder.SamplePoint(space, run.Samples[sample], RunLineMeshBuilder.DefaultLift) - centre;

    public Vector3 ApexInWorld(in RunCornerRecord corner) =>
        model.Node.PointToWorld(space.ToPreview(corner.ApexLocal) + Vector3.Up * RunLineMeshBuilder.DefaultLift);

    public void Paint(RunLens lens) => RunLineMeshBuilder.Paint(line.Mesh, run, lens);

    /// <summary>Dims the line outside two shares of the run.</summary>
    public void SetFocusRange(float start, float end)
    {
        line.Block.Set(FocusStartId, start);
        line.Block.Set(FocusEndId, end);
    }

    /// <summary>Keeps the line and its markers as large on the screen as they are in the overview.</summary>
    public void SetZoom(float zoom)
    {
        line.Block.Set(HalfWidthId, RunLineMeshBuilder.DefaultHalfWidth / zoom);
        line.Block.Set(MarkerSizeId, RunLineMeshBuilder.DefaultMarkerSize / zoom);
    }

    public void Destroy()
    {
        foreach (Asset? own in (Asset?[])[model.Mesh, model.Material, line.Mesh, line.Material]) own?.Destroy();
        Root.OrNull()?.Retire();
    }
}
