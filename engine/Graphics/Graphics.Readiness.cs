namespace Vantor.Engine;

// A software driver puts away the shaders of what was not seen for a while, and all that comes into view at once would wait for its own.
public static partial class Graphics
{
    static readonly List<DrawItem> soonSeen = [];

    /// <summary>
    /// For what is out of sight and may be seen at any moment, such as a rival's car. Call it every few seconds: the next frames get its
    /// shaders and pictures ready, a little in each.
    /// </summary>
    public static void KeepReady(List<MeshRenderer> renderers)
    {
        if (!IsSoftware || Camera.Main is not { } camera) return;
        drawList.Begin(camera);
        foreach (MeshRenderer renderer in renderers)
            if (renderer.IsAlive()) Submit(renderer, drawList);
        for (int i = 0; i < drawList.Count; i++) soonSeen.Add(drawList.InOrder(i));
    }

    static void FetchSoonSeen(int samples)
    {
        for (double end = Time.Real + FetchingFrameSeconds; soonSeen.Count > 0 && Time.Real < end; soonSeen.RemoveAt(soonSeen.Count - 1))
        {
            DrawItem item = soonSeen[^1];
            if (!item.Mesh.IsAlive() || item.Material.Shader.Programs.GetValueOrDefault(item.Material.Variant()) is not { } program) continue;
            if (program.IsHeld) program.StayReady();
            else
            {
                GoOffstage(samples);
                Execute(item, item.Material.State);
            }
        }
    }
}
