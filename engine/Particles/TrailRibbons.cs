/*
 * Keeps a ribbon of recent positions behind each particle and turns it into quads that face the
 * camera. Follow ages the ribbons, lets each living particle lead its own and counts the quads;
 * Write fills four vertices for each. A particle's Trail holds its ribbon's index plus one, so 0
 * means none yet. Once the particle is dead nothing renews the head, so the ribbon fades and its
 * index goes back to the free stack.
 */
namespace Vantor.Engine;

/// <summary>The trails of one particle system. A ribbon is used again once its particle is dead and its last piece has faded.</summary>
sealed class TrailRibbons
{
    const int Pieces = 12;

    readonly List<Ribbon> ribbons = [];
    readonly Stack<int> free = [];

    public int QuadCount { get; private set; }

    public void Clear()
    {
        // Emptied first because the loop frees every index again; one held twice would go to two
        // particles.
        free.Clear();
        for (int i = 0; i < ribbons.Count; i++) Release(i);
        QuadCount = 0;
    }

    public void Follow(ParticleSystem system, ParticleTrails settings, float seconds)
    {
        foreach (Ribbon ribbon in ribbons) ribbon.Age(seconds);
        foreach (ref Particle particle in system.Particles)
        {
            if (particle.Trail == 0) particle.Trail = Take() + 1;
            Ribbon ribbon = ribbons[particle.Trail - 1];
            (ribbon.Width, ribbon.Color) = (system.SizeOf(particle), system.ColorOf(particle));
            // The floor keeps the divisions by Lifetime finite when the share is 0.
            ribbon.Lifetime = MathF.Max(particle.Lifetime * settings.lifetimeShare, 1e-3f);
            ribbon.Lead(particle.Position);
        }
        QuadCount = 0;
        for (int i = 0; i < ribbons.Count; i++)
        {
            // A head led in this call has age 0, so only a ribbon without a particle passes. A
            // freed one has no points and fails the pattern, so its index is not pushed twice.
            if (ribbons[i].Points is [var head, ..] && head.Age >= ribbons[i].Lifetime) Release(i);
            QuadCount += Math.Max(ribbons[i].Points.Count - 1, 0);
        }
    }

    public void Enclose(ref Vector3 min, ref Vector3 max)
    {
        foreach (Ribbon ribbon in ribbons)
        {
            foreach ((Vector3 position, _) in ribbon.Points)
            {
                min = Vector3.Min(min, position - new Vector3(ribbon.Width));
                max = Vector3.Max(max, position + new Vector3(ribbon.Width));
            }
        }
    }

    /// <summary>
    /// Needs room for 4 x QuadCount vertices.
    /// </summary>
    public void Write(ParticleTrails settings, in ParticleView view, in Matrix4x4 toWorld, Span<ParticleVertex> quads)
    {
        foreach (Ribbon ribbon in ribbons)
        {
            for (int i = 1; i < ribbon.Points.Count; i++, quads = quads[4..])
            {
                (quads[0], quads[1]) = ribbon.Edge(i - 1, settings, view, toWorld);
                (quads[3], quads[2]) = ribbon.Edge(i, settings, view, toWorld);
            }
        }
    }

    int Take()
    {
        if (free.TryPop(out int index)) return index;
        ribbons.Add(new Ribbon());
        free.EnsureCapacity(ribbons.Capacity);
        return ribbons.Count - 1;
    }

    void Release(int index)
    {
        ribbons[index].Points.Clear();
        free.Push(index);
    }

    sealed class Ribbon
    {
        /// <summary>The newest first. It moves with the particle until the next one is due.</summary>
        public readonly List<(Vector3 Position, float Age)> Points = new(Pieces + 4);
        public float Width, Lifetime;
        public Color Color;

        public void Age(float seconds)
        {
            for (int i = 0; i < Points.Count; i++) Points[i] = (Points[i].Position, Points[i].Age + seconds);
            while (Points.Count > 2 && Points[^2].Age >= Lifetime) Points.RemoveAt(Points.Count - 1);
            if (Points is not [.., var last, var tail] || tail.Age <= Lifetime) return;
            // Slides the tail to where its age is just Lifetime, so the end shrinks smoothly:
            // between ages 0.9 and 1.1 with a Lifetime of 1 it lands halfway.
            Points[^1] = (Vector3.Lerp(last.Position, tail.Position, Maths.InverseLerp(last.Age, tail.Age, Lifetime)), Lifetime);
        }

        public void Lead(Vector3 position)
        {
            // With a Lifetime of 1.2 pieces span at least 0.1 s: at 0.04 s a frame the head moves
            // on until the next point is 0.12 s older, then a new head goes in.
            if (Points is [var head, var next, ..] && next.Age - head.Age < Lifetime / Pieces) Points[0] = (position, 0f);
            else Points.Insert(0, (position, 0f));
        }

        public (ParticleVertex, ParticleVertex) Edge(int i, ParticleTrails settings, in ParticleView view, in Matrix4x4 toWorld)
        {
            float along = Maths.InverseLerp(Points[0].Age, Points[^1].Age, Points[i].Age), life = Points[i].Age / Lifetime;
            float width = Width * (settings.widthAlong?.Evaluate(along, 1f) ?? 1f);
            Color32 color = Color * (settings.colorAlong?.Evaluate(along) ?? Color.White);
            Vector3 place = Vector3.Transform(Points[i].Position, toWorld);
            // Taken across both neighbours, so adjoining quads share one edge at a bend.
            Vector3 backwards = Points[Math.Min(i + 1, Points.Count - 1)].Position - Points[Math.Max(i - 1, 0)].Position;
            Vector3 side = Triangle.UnitCross(view.SightTo(place), Vector3.TransformNormal(backwards, toWorld)) * (width * 0.5f);
            var centre = new Vector4(place, width);
            return (new(place - side, color, new(along, 0f, life, 0f), centre), new(place + side, color, new(along, 1f, life, 0f), centre));
        }
    }
}
