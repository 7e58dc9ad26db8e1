namespace Vantor.Engine;

/// <summary>What shows in place of broken content: magenta, so that nobody takes it for art.</summary>
public static class StandIn
{
    public static Shader Shader { get; } = ShaderReader.Parse("Engine/StandIn.shader", """
        cull off
        #vertex
        void main() { gl_Position = clipPoint(worldPoint(aPosition)); }
        #fragment
        void main() { outColor = vec4(1., 0., 1., 1.); }
        """);

    /// <summary>Hangs a magenta box of one metre on the node.</summary>
    public static void AddTo(Node node) =>
        new Node("StandIn", node).Add(new MeshRenderer { Mesh = Shapes.Box(Vector3.One), Material = new Material(null) });
}
