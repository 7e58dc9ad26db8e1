namespace Vantor.Car;

/// <summary>What fabricated parts are made of, and how their faces become a mesh.</summary>
public static class FabricationArt
{
    public const string MaterialResource = "Fabrication/FabricationLite";

    public static readonly ShaderId PaintColorId = "_FabPaintColor", SignalsId = "_FabSignals";

    /// <summary>The texture set that carries metal, smoothness, lamp channel and the share of the body's paint.</summary>
    const int MetaSet = 2;

    const float DarkLens = 4;

    static readonly Color Black = new(.018f, .018f, .02f), Chrome = new(.85f, .86f, .88f);

    public static Material? SharedMaterial => Assets.Load<Material>(MaterialResource);

    /// <summary>A part as it comes from the shelf, in its own space.</summary>
    public static MeshRenderer Of(FabricationPartDefinition part)
    {
        var buffer = new FabricationMeshBuffer();
        var mesh = new MeshBuilder();
        Shape(buffer, part, part.DefaultShape);
        Append(mesh, buffer, FabricationEditing.Fresh(part), Vector3.Zero, Quaternion.Identity, size: 1);
        return new MeshRenderer { Mesh = mesh.ToMesh(part.DisplayName), Material = SharedMaterial };
    }

    /// <summary>Replaces what is in the buffer by a part's faces.</summary>
    public static void Shape(FabricationMeshBuffer buffer, FabricationPartDefinition part, Vector4 shape)
    {
        buffer.Clear();
        if (!part.IsAuthored)
        {
            FabricationPrimitives.Build(buffer, part.Primitive, shape);
            return;
        }
        for (int i = 0; i < part.Vertices.Count; i++) buffer.Add(part.Vertices[i], part.Normals[i], part.VertexRoles[i]);
        foreach (ushort index in part.Triangles) buffer.Indices.Add(index);
    }

    /// <summary>Adds a part's faces where it stands. A mirrored one keeps its outside out.</summary>
    public static void Append(
        MeshBuilder mesh, FabricationMeshBuffer faces, in FabricationObject look, Vector3 place, Quaternion turn, float size)
    {
        var flip = new Vector3(look.Mirrored ? -1 : 1, 1, 1);
        int first = mesh.VertexCount, second = look.Mirrored ? 2 : 1;
        for (int i = 0; i < faces.VertexCount; i++)
        {
            mesh.Positions.Add(place + Vector3.Transform(faces.Positions[i] * flip * size, turn));
            mesh.Normals.Add(Vector3.Transform(faces.Normals[i] * flip, turn));
            (Color32 colour, Vector4 meta) = Surface(faces.Roles[i], look);
            mesh.Colors.Add(colour);
            mesh.Uvs(MetaSet).Add(meta);
        }
        for (int i = 0; i < faces.Indices.Count; i += 3)
            mesh.AddTriangle(first + faces.Indices[i], first + faces.Indices[i + second], first + faces.Indices[i + 3 - second]);
    }

    static (Color32 Colour, Vector4 Meta) Surface(FabricationSlotRole role, in FabricationObject look) => role switch
    {
        FabricationSlotRole.Black => (Black, new(0, .3f, 0, 0)),
        FabricationSlotRole.Chrome => (Chrome, new(1, .92f, 0, 0)),
        FabricationSlotRole.Lens =>
            (look.LensColor, new(0, .9f, look.Light == FabricationLightChannel.Off ? DarkLens : (float)look.Light, 0)),
        _ => look.Finish switch
        {
            FabricationFinish.BodyPaint => (Color32.White, new(0, .72f, 0, 1)),
            FabricationFinish.Matte => (look.Color, new(0, .12f, 0, 0)),
            FabricationFinish.Metal => (look.Color, new(.65f, .55f, 0, 0)),
            FabricationFinish.Chrome => (look.Color, new(1, .92f, 0, 0)),
            _ => (look.Color, new(0, .7f, 0, 0)),
        },
    };
}
