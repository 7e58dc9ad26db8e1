namespace Vantor.Bakery.Places;

/// <summary>Works out how much of each <see cref="LightChannel"/> reaches a point of a place.</summary>
sealed class LightTracer(TriangleTree blockers, Lamp[] lamps)
{
    /// <summary>Neighbouring texels take turns, three by three, and are then averaged: each pays a ninth of the rays.</summary>
    public const int Turns = 9;

    const float Lift = 0.02f, OpenBeyond = 1.5f, SunDistance = 40f, Spill = 0.09f, LeastLight = 0.004f, GoldenAngle = 2.39996f;

    /// <summary>Faces that look this way get more fill, so that no two sides of a box are alike.</summary>
    static readonly Vector3 FillSide = new(0.16f, 0.24f, 0.07f);

    /// <param name="turn">Below <see cref="Turns"/>.</param>
    public Vector4 LightAt(Vector3 point, Vector3 normal, int turn, int rays)
    {
        point += normal * Lift;
        float open = Openness(point, normal, turn, rays);
        var light = new Vector4(open * open * (0.76f + Vector3.Dot(normal, FillSide)), 0f, 0f, 0f);
        Vector3 shake = new Vector3(turn % 3, (turn + turn / 3) % 3, turn / 3) - Vector3.One;
        foreach (ref readonly Lamp lamp in lamps.AsSpan()) light[(int)lamp.Channel] += From(lamp, point, normal, shake, open);
        return light;
    }

    float From(in Lamp lamp, Vector3 point, Vector3 normal, Vector3 shake, float open)
    {
        bool isSun = lamp.Reach == 0f;
        Vector3 toLamp = isSun ? -lamp.Aim * SunDistance : lamp.Position - point;
        float distance = toLamp.Length(), near = isSun ? 1f : 1f - distance / lamp.Reach;
        if (near <= 0f) return 0f;

        float strength = lamp.Power * near * (isSun ? 1f : 1.5f * near + 0.3f), facing = Vector3.Dot(normal, toLamp) / distance;
        float spill = isSun ? 0f : strength * Spill * open * (0.75f + 0.25f * facing);
        float aimed = -Vector3.Dot(lamp.Aim, toLamp) / distance;
        float inCone = lamp.Cone <= -1f ? 1f : Maths.Clamp01((aimed - lamp.Cone) / (1f - lamp.Cone) * 2.5f);
        float direct = strength * inCone * Maths.Clamp01(facing * 8f) * (0.4f + 0.6f * facing);
        bool reaches = direct > LeastLight && !blockers.Raycast(point, toLamp + shake * lamp.Size, 0.97f, out _, Faces.Both);
        return reaches ? direct + spill : spill;
    }

    // Rays wind round the normal in a spiral; a near hit counts for more than a far one.
    float Openness(Vector3 point, Vector3 normal, int turn, int rays)
    {
        Vector3 across = Vector3.Normalize(Vector3.Cross(normal, MathF.Abs(normal.Y) > 0.95f ? Vector3.Right : Vector3.Up));
        Vector3 along = Vector3.Cross(normal, across);
        float open = 0f;
        for (int i = 0; i < rays; i++)
        {
            int number = i * Turns + turn;
            float share = (number + 0.5f) / (rays * Turns);
            (float sin, float cos) = MathF.SinCos((i + turn * rays) * GoldenAngle);
            Vector3 ray = (across * cos + along * sin) * MathF.Sqrt(share) + normal * MathF.Sqrt(1f - share);
            open += blockers.Raycast(point, ray, OpenBeyond, out var hit, Faces.Both) ? 0.2f + 0.8f * hit.Distance / OpenBeyond : 1f;
        }
        return open / rays;
    }
}
