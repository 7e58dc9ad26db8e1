using static Vantor.Engine.Maths;

namespace Vantor.Car.Effects;

/// <summary>
/// A thin ribbon behind a moving head, turned edge-on to the camera. Framed, it moves with a node that it was drawn on; otherwise it
/// stays in the world where it was laid.
/// </summary>
sealed class RibbonTrail
{
    public record struct Settings
    {
        /// <summary>Metres: the width at the head, and the least distance of two samples.</summary>
        public float headWidth, minVertexDistance;
        public int maxSamples;
        public Color tint;

        /// <summary>How steeply opacity and width fall along the trail.</summary>
        public float alphaTaperPower, widthTaperPower;

        /// <summary>The share of the trail over which it fades in behind the head.</summary>
        public float headFadeFraction;

        /// <summary>It thins out by the age of each place instead of by the way from the tail.</summary>
        public bool ageBasedFade;
    }

    /// <param name="StartsSegment">Nothing joins it to the sample before.</param>
    public record struct Sample(Vector3 Position, float Time, float Strength, float Lifetime, bool StartsSegment);

    /// <summary>The trail at one of its samples, as it is drawn.</summary>
    record struct Rung(Vector3 Middle, Vector3 Side, Color32 Color, float Along);

    /// <summary>However many samples it has, it is drawn in so many pieces.</summary>
    const int MostPieces = 24;
    const float Least = 0.0001f;

    static readonly GroundVertex[] corners = new GroundVertex[MostPieces * 2 * 4];
    static readonly ushort[] indices =
        [.. Enumerable.Range(0, MostPieces * 2).SelectMany(quad => new[] { 0, 2, 1, 1, 2, 3 }.Select(corner => (ushort)(quad * 4 + corner)))];

    readonly Sample[] ring;
    readonly Node host;
    readonly MeshRenderer renderer;
    readonly Mesh mesh;
    Settings settings;
    Node? frame;
    int first;
    bool wasEmitting;

    /// <param name="frame">Null starts it in the world.</param>
    public RibbonTrail(string name, int layer, Material? material, in Settings settings, Node? frame)
    {
        (this.settings, this.frame) = (settings, frame);
        ring = new Sample[Math.Max(settings.maxSamples, 2)];
        host = GroundFx.CreateMeshHost(name, material, out mesh);
        host.Layer = layer;
        renderer = host.Get<MeshRenderer>()!;
        mesh.AllocateVertices(GroundVertex.Layout, MostPieces * 4);
        mesh.SetIndices(indices);
        Hide();
    }

    public int Count { get; private set; }
    public int PieceCount { get; private set; }

    public ref Sample this[int index] => ref ring[(first + index) % ring.Length];

    public static Sample NewSample(Vector3 position, float time, float strength, float lifetime, bool startsSegment) =>
        new(position, time, strength, MathF.Max(lifetime, Least), startsSegment);

    public void Destroy()
    {
        mesh.Destroy();
        host.Destroy();
    }

    public void SetTint(Color tint) => settings.tint = tint;

    /// <summary>Starts afresh on a node.</summary>
    public void BeginFramed(Node? newFrame)
    {
        (frame, Count, wasEmitting) = (newFrame, 0, false);
        Hide();
    }

    /// <summary>Leaves it where it is, whatever the node does from now on.</summary>
    public void LockToWorld()
    {
        if (frame == null) return;
        for (int i = 0; i < Count; i++) this[i].Position = frame.PointToWorld(this[i].Position);
        frame = null;
    }

    /// <summary>Call it every frame.</summary>
    /// <param name="head">In the node's space while framed.</param>
    /// <param name="strength">The opacity at the head; 0 lets the trail run out.</param>
    /// <param name="fallbackSide">Across the ribbon where it points at the viewer.</param>
    public void Tick(Vector3 head, float strength, float fadeDuration, Vector3 viewDirection, Vector3 fallbackSide)
    {
        float now = Time.Now;
        if (strength > Least && frame != null) EmitFramedSample(head, strength, fadeDuration, now);
        else if (strength > Least) EmitFixedWorldSamples(head, strength, fadeDuration, now);
        wasEmitting = strength > Least;
        while (Count > 0 && IsExpired(this[0], now, fadeDuration)) DropOldest();
        Rebuild(fadeDuration, now, viewDirection, fallbackSide);
    }

    bool IsExpired(in Sample sample, float now, float fade) =>
        now - sample.Time > MathF.Max(settings.ageBasedFade ? sample.Lifetime : fade, Least);

    void DropOldest() => (first, Count) = ((first + 1) % ring.Length, Count - 1);

    void Append(in Sample sample)
    {
        if (Count == ring.Length) DropOldest();
        this[Count++] = sample;
    }

    void EmitFramedSample(Vector3 head, float strength, float fade, float now)
    {
        Sample sample = NewSample(head, now, strength, fade, startsSegment: false);
        if (Count > 0 && Vector3.DistanceSquared(this[Count - 1].Position, head) < Square(settings.minVertexDistance))
            this[Count - 1] = sample with { StartsSegment = this[Count - 1].StartsSegment };
        else Append(sample);
    }

    /// <summary>A fast head leaves samples all along its way, so that the fade stays even at any frame rate.</summary>
    void EmitFixedWorldSamples(Vector3 head, float strength, float fade, float now)
    {
        if (!wasEmitting || Count == 0)
        {
            Append(NewSample(head, now, strength, fade, startsSegment: true));
            return;
        }
        Sample last = this[Count - 1];
        float way = Vector3.Distance(last.Position, head);
        if (way <= Least) return;
        int steps = (int)Clamp(MathF.Ceiling(way / MathF.Max(settings.minVertexDistance, 0.005f)), 1f, ring.Length);
        for (int i = 1; i <= steps; i++)
        {
            float t = i / (float)steps;
            Append(NewSample(Vector3.Lerp(last.Position, head, t), Lerp(last.Time, now, t), Lerp(last.Strength, strength, t),
                Lerp(last.Lifetime, fade, t), startsSegment: false));
        }
    }

    void Hide()
    {
        PieceCount = 0;
        renderer.ForcedOff = true;
    }

    Vector3 WorldAt(int index) => frame?.PointToWorld(this[index].Position) ?? this[index].Position;

    void Rebuild(float fade, float now, Vector3 viewDirection, Vector3 fallbackSide)
    {
        PieceCount = 0;
        if (fade > Least && Count >= 2)
        {
            Vector3 tail = WorldAt(0), head = WorldAt(Count - 1), middle = (tail + head) / 2f;
            float reach = Vector3.Distance(tail, head) / 2f + settings.headWidth;
            if (!GroundFx.IsOffScreen(middle, reach)) WritePieces(now, viewDirection, fallbackSide);
            mesh.Bounds = new Bounds(middle, Vector3.Zero).Grown(reach * 1.5f);
        }
        if (PieceCount == 0)
        {
            Hide();
            return;
        }
        mesh.SetVertices<GroundVertex>(GroundVertex.Layout, corners.AsSpan(0, PieceCount * 4));
        mesh.SetSubMeshes(new SubMesh(0, PieceCount * 6));
        renderer.ForcedOff = false;
    }

    void WritePieces(float now, Vector3 viewDirection, Vector3 fallbackSide)
    {
        float total = 0f;
        Vector3 last = WorldAt(0);
        for (int i = 1; i < Count; i++)
        {
            Vector3 place = WorldAt(i);
            (total, last) = (total + Vector3.Distance(last, place), place);
        }

        float piece = total / MostPieces, way = 0f, drawnTo = 0f;
        Vector3 lastSide = Vector3.Zero, before = WorldAt(0);
        Rung from = default;
        for (int i = 0; i < Count; i++)
        {
            Vector3 place = WorldAt(i);
            way += Vector3.Distance(before, place);
            bool isEnd = i == 0 || i == Count - 1 || this[i].StartsSegment || this[i + 1].StartsSegment;
            if (!isEnd && way - drawnTo < piece)
            {
                before = place;
                continue;
            }

            Vector3 tangent = (i < Count - 1 ? WorldAt(i + 1) : place) - (i > 0 ? before : place);
            Vector3 side = Vector3.Cross(tangent.Normalized(), viewDirection);
            side = side.LengthSquared() > Least ? side.Normalized() : fallbackSide;
            if (lastSide.LengthSquared() > Least && Vector3.Dot(side, lastSide) < 0f) side = -side;

            Rung to = RungAt(this[i], place, side, total > Least ? way / total : i / (Count - 1f), now);
            if (i > 0 && !this[i].StartsSegment && PieceCount < MostPieces * 2) WritePiece(from, to);
            from = to;
            before = place;
            lastSide = side;
            drawnTo = way;
        }
    }

    Rung RungAt(in Sample sample, Vector3 place, Vector3 side, float along, float now)
    {
        float headFade = settings.headFadeFraction > Least ? SmoothStep((1f - along) / settings.headFadeFraction) : 1f;
        float left = settings.ageBasedFade ? Clamp01(1f - (now - sample.Time) / sample.Lifetime) : along;
        float halfWidth = settings.headWidth * 0.5f * MathF.Pow(left, settings.widthTaperPower);
        float opacity = headFade * sample.Strength * MathF.Pow(left, settings.alphaTaperPower);
        return new(place, side * halfWidth, settings.tint.WithAlpha(opacity), along);
    }

    void WritePiece(in Rung from, in Rung to)
    {
        int corner = PieceCount++ * 4;
        corners[corner] = new(from.Middle - from.Side, from.Color, new(from.Along, 0f));
        corners[corner + 1] = new(from.Middle + from.Side, from.Color, new(from.Along, 1f));
        corners[corner + 2] = new(to.Middle - to.Side, to.Color, new(to.Along, 0f));
        corners[corner + 3] = new(to.Middle + to.Side, to.Color, new(to.Along, 1f));
    }
}
