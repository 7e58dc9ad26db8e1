namespace Vantor.Engine;

// The first material draws the particles, the second their trails.
public sealed partial class ParticleSystem
{
    const int IndicesPerQuad = 6;

    static readonly List<(float Nearness, int Particle)> drawOrder = [];

    Mesh? mesh;
    TrailRibbons? ribbons;
    Bounds? ownBounds;

    /// <summary>
    /// How much of its height the picture fills at its left and at its right edge. What lies beyond is empty, and is not drawn.
    /// </summary>
    public Vector2 PictureHeights { get; set; } = Vector2.One;

    public override Bounds WorldBounds => (ownBounds ??= MeasureBounds()).Transformed(ToWorld);

    Matrix4x4 ToWorld => space == ParticleSpace.World
        ? Matrix4x4.Identity
        : Matrix4x4.CreateFromQuaternion(Node.Rotation) with { Translation = Node.Position };

    protected internal override void Submit(DrawList list)
    {
        if (Count > 0 || ribbons?.QuadCount > 0) SubmitMesh(list, BuildMesh(list.Camera), Matrix4x4.Identity);
    }

    protected override void OnDestroy() => mesh?.Destroy();

    /// <summary>The quads as this camera sees them, in the world; good until the next call.</summary>
    public Mesh BuildMesh(Camera camera)
    {
        int trailQuads = trails == null ? 0 : ribbons?.QuadCount ?? 0;
        mesh ??= new Mesh { Name = Node.Name };
        MakeRoom(mesh, Count + trailQuads);
        mesh.SetSubMeshes(new SubMesh(0, Count * IndicesPerQuad), new SubMesh(Count * IndicesPerQuad, trailQuads * IndicesPerQuad));
        Span<ParticleVertex> vertices = mesh.EditVertices<ParticleVertex>(0, (Count + trailQuads) * 4);

        var view = new ParticleView(camera);
        Matrix4x4 toWorld = ToWorld;
        if (sortByDistance) SortFrom(view.Eye, toWorld);
        for (int i = 0; i < Count; i++)
            WriteQuad(particles[sortByDistance ? drawOrder[i].Particle : i], view, toWorld, vertices[(i * 4)..]);
        if (trailQuads > 0) ribbons!.Write(trails!, view, toWorld, vertices[(Count * 4)..]);
        return mesh;
    }

    static void MakeRoom(Mesh mesh, int quads)
    {
        if (mesh.IndexCount < quads * IndicesPerQuad)
        {
            int room = Math.Max(Maths.NextPowerOfTwo(quads), LeastCapacity);
            mesh.AllocateVertices(ParticleVertex.Layout, room * 4);
            mesh.AllocateIndices(IndexFormat.Bits32, room * IndicesPerQuad);
            Span<int> indices = mesh.EditIndices<int>(0, room * IndicesPerQuad);
            ReadOnlySpan<int> corners = [0, 1, 2, 0, 2, 3];
            for (int i = 0; i < indices.Length; i++) indices[i] = i / IndicesPerQuad * 4 + corners[i % IndicesPerQuad];
        }
        // So all of them are written anew each time, and the graphics card can go on reading the old ones meanwhile.
        mesh.AllocateVertices(ParticleVertex.Layout, quads * 4);
    }

    void SortFrom(Vector3 eye, in Matrix4x4 toWorld)
    {
        drawOrder.Clear();
        for (int i = 0; i < Count; i++)
            drawOrder.Add((-Vector3.DistanceSquared(eye, Vector3.Transform(particles[i].Position, toWorld)), i));
        drawOrder.Sort();
    }

    void WriteQuad(in Particle particle, in ParticleView view, in Matrix4x4 toWorld, Span<ParticleVertex> quad)
    {
        Vector3 place = Vector3.Transform(particle.Position, toWorld), middle = place;
        float size = MathF.Min(SizeOf(particle), maxScreenSize * view.HeightAt(place));
        (Vector3 right, Vector3 up) = facing switch
        {
            ParticleFacing.Stretched => Stretch(Vector3.TransformNormal(particle.Motion, toWorld), size, view, ref middle),
            ParticleFacing.Flat => Turned(Vector3.UnitX, Vector3.UnitZ, particle.Rotation, size),
            _ => Turned(view.Right, view.Up, particle.Rotation, size),
        };

        float left = particle.Draw(ParticleDraw.FlipX) < flip.X ? 1f : 0f, bottom = particle.Draw(ParticleDraw.FlipY) < flip.Y ? 1f : 0f;
        (float life, float chance) = (particle.LifeShare, particle.Draw(ParticleDraw.Shader));
        Color32 color = ColorOf(particle);
        var centre = new Vector4(place, size);
        (float first, float last) = left > 0f ? (PictureHeights.Y, PictureHeights.X) : (PictureHeights.X, PictureHeights.Y);
        float below = (bottom - 0.5f) * first, beyond = (bottom - 0.5f) * last;
        quad[0] = new(middle - right - up * first, color, new(left, 0.5f + below, life, chance), centre);
        quad[1] = new(middle - right + up * first, color, new(left, 0.5f - below, life, chance), centre);
        quad[2] = new(middle + right + up * last, color, new(1f - left, 0.5f - beyond, life, chance), centre);
        quad[3] = new(middle + right - up * last, color, new(1f - left, 0.5f + beyond, life, chance), centre);
    }

    static (Vector3 Right, Vector3 Up) Turned(Vector3 right, Vector3 up, float degrees, float size)
    {
        Vector2 turn = Vector2.FromAngle(degrees) * (size * 0.5f);
        return (right * turn.X - up * turn.Y, up * turn.X + right * turn.Y);
    }

    // Only the motion across the view stretches it, so one that flies at the camera stays a spot and never thins to nothing.
    // The picture's left edge leads. Beside the lens a line ends where it comes from at the latest, or it would cross the whole view.
    (Vector3 Right, Vector3 Up) Stretch(Vector3 velocity, float size, in ParticleView view, ref Vector3 middle)
    {
        Vector3 sight = view.SightTo(middle), across = velocity.ProjectOnPlane(sight);
        Vector3 backwards = -across.NormalizedOr(-view.Up);
        float away = Vector3.Distance(view.Eye, middle), approach = -Vector3.Dot(velocity, sight) * stretchBySpeed;
        float length = size * stretchBySize + across.Length() * stretchBySpeed * (away / MathF.Max(away, approach));
        length = MathF.Min(length, maxScreenLength * view.HeightAt(middle));
        middle += backwards * (MathF.Max(length - size, 0f) * 0.5f);
        return (backwards * (length * 0.5f), Vector3.Cross(sight, backwards) * (size * 0.5f));
    }

    Bounds MeasureBounds()
    {
        Vector3 min = new(float.MaxValue), max = new(float.MinValue);
        foreach (ref readonly Particle particle in Particles)
        {
            float reach = SizeOf(particle);
            if (facing == ParticleFacing.Stretched)
                reach = reach * MathF.Max(stretchBySize, 1f) + particle.Motion.Length() * stretchBySpeed;
            min = Vector3.MinNative(min, particle.Position - new Vector3(reach));
            max = Vector3.MaxNative(max, particle.Position + new Vector3(reach));
        }
        ribbons?.Enclose(ref min, ref max);
        return min.X <= max.X ? Bounds.FromMinMax(min, max) : default;
    }
}
