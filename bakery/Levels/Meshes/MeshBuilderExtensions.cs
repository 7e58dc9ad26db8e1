namespace Vantor.Bakery.Levels;

/// <summary>What meshers need that sweep one shape along either side of the road.</summary>
public static class MeshBuilderExtensions
{
    extension(MeshBuilder builder)
    {
        /// <summary>Points out of the triangle's front, twice as long as its area.</summary>
        public Vector3 Cross(int a, int b, int c) =>
            Vector3.Cross(builder.Positions[b] - builder.Positions[a], builder.Positions[c] - builder.Positions[a]);

        /// <summary>Adds a triangle wound so that its front looks towards <paramref name="facing"/>.</summary>
        public void AddTriangleFacing(int a, int b, int c, Vector3 facing, int submesh = 0)
        {
            if (Vector3.Dot(builder.Cross(a, b, c), facing) >= 0) builder.AddTriangle(a, b, c, submesh);
            else builder.AddTriangle(a, c, b, submesh);
        }

        /// <summary>Gives a vertex a texture coordinate; those before it that have none get zero.</summary>
        public void SetUv(int set, int vertex, Vector2 uv) => builder.SetUv(set, vertex, new Vector4(uv, 0, 0));

        public void SetUv(int set, int vertex, Vector4 uv)
        {
            var uvs = builder.Uvs(set);
            while (uvs.Count <= vertex) uvs.Add(default);
            uvs[vertex] = uv;
        }
    }
}
