namespace Vantor.Environment;

/// <summary>Sets one ground plant's geometry into the world.</summary>
public static class GroundPlantMeshBuilder
{
    public const float TintDarkest = 0.72f;

    /// <summary>The length of the normals carries the shade to the shader, and the colours' alpha how far each point has to sink.</summary>
    public static void Append(ScatterMeshBuilder.Buffers buffers, PlantPart part, Vector3 foot, Quaternion rotation, float scale,
        int tintSeed, float shade)
    {
        int first = buffers.vertexCount;
        TreeMeshBuilder.AppendPart(buffers, part, foot, rotation, scale, new Vector3(Maths.Lerp(TintDarkest, 1f, tintSeed / 255f)));
        for (int vertex = first; vertex < buffers.vertexCount; vertex++)
        {
            buffers.normals[vertex] *= 1f - Maths.Clamp01(shade) / 2f;
            ref Color32 colour = ref buffers.colors[vertex];
            colour.A = (byte)Math.Min(255, Maths.RoundToInt(colour.A * scale));
        }
    }
}
